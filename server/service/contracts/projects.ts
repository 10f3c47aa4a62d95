import { z } from 'zod'
import { projectText } from '@common/contract'
import { pick } from '@common/loose'
import type { Call } from '../core/call'
import { keptCopy } from '../core/copies'
import { field, filled, parse, required } from '../core/fields'
import { FirmKind } from '../core/kind'
import { refuse } from '../core/reply'
import { resource } from '../core/resource'
import type { ContractRecord } from './records'

/** One of the firm's three lists; its calls carry an entry's text as `fieldName`. */
function configList(name: string, fieldName: string, label: string) {
  const kind = new FirmKind<{ text: string }>(name, { label })
  const read = (call: Call) => ({
    text: parse(filled(`请输入${label}`), call.input[fieldName]),
  })
  const routes = resource(`/steel/steel/${name}`, kind, {
    list: {
      isEdited: true,
      row: ({ id, text, sysUserName, createTime }) => ({
        id,
        [fieldName]: text,
        createBy: sysUserName,
        createTime,
      }),
    },
    add: read,
    update: (_, call) => read(call),
    // Contracts keep the names that were chosen for them, so nothing hangs on an entry.
    remove() {},
  })

  function textOf(call: Call, id: unknown) {
    const entry = kind.find(call, id)
    return entry?.firmId === call.firmId ? entry.text : undefined
  }

  return { routes, textOf }
}

const names = configList('contractprojectconfig', 'projectName', '项目名称')
const addresses = configList('contractaddressconfig', 'address', '项目地址')
const years = configList('contractdateconfig', 'contractTime', '项目时间')

export const projectRoutes = [names, addresses, years].flatMap((list) => list.routes)

const choice = z.object({
  configProjectIds: field.text,
  configAddressId: field.id,
  configTimeId: field.id,
})

const CHANGED = '项目配置已变更，请重新选择'

const PROJECT_FIELDS = [
  'configProjectIds',
  'configAddressId',
  'configTimeId',
  'configProject',
  'configAddress',
  'configTime',
  'projectNames',
  'project',
] as const

/**
 * The project that a form has chosen, unless it shows another text than the entries have by now. An
 * entry deleted since keeps its name on the contract, and an electronic contract needs none.
 */
export function readProject(call: Call, stored?: ContractRecord) {
  const ids = parse(choice, call.body)
  if (stored?.purchaseOrderId && !ids.configProjectIds) return pick(stored, PROJECT_FIELDS)
  const configProjectIds = required(ids.configProjectIds, '请选择配置项目名称')
  const configAddressId = required(ids.configAddressId, '请选择配置项目地址')
  const configTimeId = required(ids.configTimeId, '请选择配置项目时间')

  const keptOf = (...fields: (keyof ContractRecord)[]) =>
    keptCopy(stored && pick(stored, fields), call.input) && stored
  const textIn = (list: typeof names, id: number) => list.textOf(call, id) ?? refuse(CHANGED)

  const projectNames =
    keptOf('configProjectIds', 'configProject')?.projectNames ??
    configProjectIds.split(',').map((id) => textIn(names, Number(id)))
  const texts = {
    configProject: projectNames.join(','),
    configAddress:
      keptOf('configAddressId', 'configAddress')?.configAddress ??
      textIn(addresses, configAddressId),
    configTime: keptOf('configTimeId', 'configTime')?.configTime ?? textIn(years, configTimeId),
  }
  // The contract's own text may have been reworded since.
  const isSame = stored && keptCopy(texts, stored)
  const project = isSame ? stored.project : projectText(texts)
  const shown = parse(field.longText, call.input.project)
  if (!isSame && shown && shown !== project) refuse(CHANGED)
  return { configProjectIds, configAddressId, configTimeId, ...texts, projectNames, project }
}
