/*
 * Checks which city names are left out when an address is joined.
 */
import { expect, test } from 'vitest'
import { fullAddress } from './address'

// 宜兰县 stays: 县 is dropped only as the whole name.
test.each([
  ['浙江省', '杭州市', '萧山区', '浙江省杭州市萧山区中山路8号'],
  ['上海市', '上海市', '浦东新区', '上海市浦东新区中山路8号'],
  ['重庆市', '县', '云阳县', '重庆市云阳县中山路8号'],
  ['河南省', '省直辖县', '济源市', '河南省济源市中山路8号'],
  ['台湾省', '宜兰县', '头城镇', '台湾省宜兰县头城镇中山路8号'],
])('an address in %s, %s, %s names each place once', (province, city, district, whole) => {
  expect(fullAddress(province, city, district, '中山路8号')).toBe(whole)
})
