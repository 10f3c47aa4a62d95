import * as api from '@/api/contractconfig'

/** The firm's three lists, in the order of their tabs. `field` holds an entry's text. */
export const CONFIG_LISTS = [
  {
    name: '项目名称',
    field: 'projectName',
    addTitle: '新增项目名称',
    placeholder: '请输入项目名称',
    missing: '请输入项目名称',
    list: api.getProjectList,
    add: api.addProject,
    update: api.updateProject,
    del: api.delProject,
  },
  {
    name: '时间',
    field: 'contractTime',
    addTitle: '新增时间(年份)',
    placeholder: '请选择时间',
    missing: '请选择时间',
    list: api.getProjectTime,
    add: api.addTime,
    update: api.updateTime,
    del: api.delTime,
  },
  {
    name: '地址',
    field: 'address',
    addTitle: '新增地址',
    placeholder: '请输入地址',
    missing: '请输入地址信息',
    list: api.getProjectAddress,
    add: api.addAddress,
    update: api.updateAddress,
    del: api.delAddress,
  },
] as const
