/** Old enough for every phone to draw. */
export const EMOJI = `
  😀 😁 😂 🤣 😊 😉 😍 😘 😎 🤗 🤔 😐 🙄 😏 😅 😓 😴 😜 😮 😱 😢 😭 😤 😡 😷 🤒 😇 🤝
  👍 👎 👌 ✌️ 👏 🙏 💪 👋 ❤️ 💔 🌹 🎉 🎁 🔥 ⭐ ☀️ 🌧️ ☕ 🍻 🍚 ✅ ❌ ❗ ❓ 💯 ⏰ 📞 📄
  💰 📈 📉 📦 🚚 🚢 🏭 🏗️`
  .trim()
  .split(/\s+/)
