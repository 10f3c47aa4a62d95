import { defineStore } from 'pinia'
import { askPrivacyConsent, privacyAgreed } from '@/kit/privacy'
import { restartApp } from '@/kit/runtime'

/** Whether the user has accepted the privacy terms. */
export const usePrivacyStore = defineStore('privacy', {
  state: () => ({ agreeMode: true }),

  actions: {
    GetPrivacyMode() {
      this.agreeMode = privacyAgreed()
      return this.agreeMode
    },

    /** Accepting restarts the app. */
    async ShowPrivacyMode() {
      this.agreeMode = await askPrivacyConsent()
      if (this.agreeMode) restartApp()
      return this.agreeMode
    },
  },
})
