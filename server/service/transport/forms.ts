import { z } from 'zod'
import { roundWeight } from '@common/decimal'
import { field, filled } from '../core/fields'

export const tonnes = field.amount.transform(roundWeight)

export const loadingSide = z.object({
  pushCompany: filled('请填写送货单位'),
  pushName: filled('请填写送货经办人'),
  pushTel: filled('请填写送货经办人手机号'),
  publishEndTime: filled('请选择报价截至时间'),
  publishDeliverProvince: filled('请选择装货地址省份'),
  publishDeliverCity: filled('请选择装货地址市/区/县'),
  publishDeliverDistrict: filled('请选择装货地址区/县'),
  publishDeliverAddress: filled('请输入装货详细地址'),
  publishDeliverTime: filled('请选择装货时间'),
  shipperName: filled('请填写装货联系人'),
  shipperTel: filled('请填写装货联系人电话'),
})

export const unloadingSide = z.object({
  publishReceiveCompany: field.text,
  publishReceiveProvince: field.text,
  publishReceiveCity: field.text,
  publishReceiveDistrict: field.text,
  publishReceiveAddress: field.text,
  consigneeName: field.text,
  consigneeTel: field.text,
})
