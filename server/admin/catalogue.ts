/*
 * Admin commands that add and remove the goods and the steel mills which all firms share. Goods go
 * through addItems and removeItem, while mills are written directly. A typed model is normalised
 * before it is compared or stored, so adding and removing agree on its spelling. The sample mills
 * give way to the first real one unless demo users exist.
 */
import { PEOPLE } from '../service/account/seed'
import { userByPhone } from '../service/account/people'
import { addItems, hasOnlyFirstOrigins, removeItem } from '../service/catalogue/range'
import { mills, skus } from '../service/catalogue/records'
import type { Context } from '../service/core/call'
import { refuse } from '../service/core/reply'
import type { Command } from './command'

/** "40x40x2" and "40*40*2" are typed for "40×40×2". */
const withCrosses = (model: string) => model.replace(/(?<=\d)\s*[x*]\s*(?=\d)/gi, '×')

/**
 * One demo phone number that still belongs to a user is enough.
 */
const hasDemoFirms = (context: Context) =>
  Object.values(PEOPLE).some((phone) => userByPhone(context, phone))

export const CATALOGUE_COMMANDS: Record<string, Command> = {
  goods: {
    takes: ['NAME', 'MATERIAL', 'MODEL', '[CATEGORY]'],
    does: 'Adds an item to the catalogue, which all firms share.',
    example: 'goods 方管 Q235B 40×40×2',
    run(context, breedName, materialName, typedModel, parentName = '其他') {
      const modelName = withCrosses(typedModel)
      // An item takes the second category of one with the same name; a name that is new becomes
      // its own category.
      const cateTwoName = skus.first(context, { breedName })?.cateTwoName ?? breedName
      const item = { breedName, materialName, modelName, parentName, cateTwoName }
      const name = `${breedName} ${materialName} ${modelName}`
      // addItems gives a falsy answer where the item exists, and that becomes the refusal.
      if (!addItems(context, [item])) refuse(`The catalogue has ${name} already.`)
      return `The catalogue now has ${name}.`
    },
  },

  'goods remove': {
    takes: ['NAME', 'MATERIAL', 'MODEL'],
    does: 'Takes an item out of the catalogue. The records that name it keep it.',
    example: 'goods remove 方管 Q235B 40×40×2',
    run(context, breedName, materialName, typedModel) {
      const modelName = withCrosses(typedModel)
      const name = `${breedName} ${materialName} ${modelName}`
      // All three values must match exactly, apart from the crosses.
      const item =
        skus.first(context, { breedName, materialName, modelName }) ??
        refuse(`The catalogue has no ${name}. Type it as the app shows it.`)
      removeItem(context, item)
      return `The catalogue no longer has ${name}.`
    },
  },

  origin: {
    takes: ['NAME'],
    does: 'Adds a steel mill to the origins, which all firms share. The first takes the place of the samples.',
    example: 'origin 钱塘钢铁',
    run(context, name) {
      // Settled before anything is written, since the writes below change what it asks about.
      const replaces = !hasDemoFirms(context) && hasOnlyFirstOrigins(context)
      // A sample's name is accepted while the samples are being replaced, because its old row
      // goes.
      if (mills.count(context, { name }) && !replaces) refuse(`${name} is an origin already.`)
      // Clearing has to come before the insert, or it would take the new mill as well.
      if (replaces) mills.removeAll(context, {})
      mills.insert(context, { name })
      return `${name} is now ${replaces ? 'the only' : 'an'} origin.`
    },
  },

  'origin remove': {
    takes: ['NAME'],
    does: 'Takes a steel mill out of the origins. The records that name it keep it.',
    example: 'origin remove 钱塘钢铁',
    run(context, name) {
      const mill = mills.first(context, { name }) ?? refuse(`${name} is no origin.`)
      // An unknown name has been refused by now, so a count of 1 means that this mill is the last.
      if (mills.count(context) === 1) refuse(`${name} is the only origin. Add another first.`)
      mills.remove(context, mill)
      return `${name} is no longer an origin.`
    },
  },
}
