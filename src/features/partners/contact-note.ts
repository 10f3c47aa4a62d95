import { joined } from '@common/loose'

/** The line under a firm's name in a picker: its legal representative and its telephone. */
export const contactNote = (
  { corporateName, tel }: { corporateName?: string | null; tel?: string | null },
  separator = ' ',
) => joined([corporateName && `公司法人：${corporateName}`, tel && `电话：${tel}`], separator)
