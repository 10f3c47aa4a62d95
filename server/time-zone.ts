// Imported first by every program that works with records, before any of them reads a clock.

// Most rented machines run in UTC, where a morning in China is still the day before. An empty `TZ`
// counts as none, and makes the zone "Etc/Unknown".
const machineZone = Intl.DateTimeFormat().resolvedOptions().timeZone
if (!process.env.TZ && /^(UTC|Etc\/Unknown)$/.test(machineZone)) process.env.TZ = 'Asia/Shanghai'
