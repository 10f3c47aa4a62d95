import { useUserStore } from '@/store/modules/user'
import { getToken } from './auth'

/** Runs once at launch, alongside the first page. */
export async function appInit() {
  if (getToken()) await useUserStore().GetInfo()
}
