/**
 * Labels a driver by real name, or by a fixed nickname when that is null, undefined or empty.
 */
export const driverName = ({ realName }: { realName?: string | null }) =>
  realName ? `姓名：${realName}` : '昵称：Kestrine老司机'
