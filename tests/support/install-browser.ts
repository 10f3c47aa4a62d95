import { execSync, spawnSync } from 'node:child_process'
import { findChromium, findShell } from './browser'

/** Installs what the roads need and the machine lacks: Chromium, and fonts for Chinese and emoji. */

const run = (command: string) => execSync(command, { stdio: 'inherit' })
const hasFont = (pattern: string) => !!spawnSync('fc-list', [pattern]).stdout?.length
const canUseApt = process.getuid?.() === 0 && !spawnSync('apt-get', ['--version']).error

const missing = [
  !findChromium() && 'chromium',
  !hasFont(':lang=zh') && 'fonts-noto-cjk',
  !hasFont(':lang=und-zsye') && 'fonts-noto-color-emoji',
].filter(Boolean)

if (missing.length && canUseApt) {
  run('apt-get update -qq')
  run(`DEBIAN_FRONTEND=noninteractive apt-get install -y -qq ${missing.join(' ')}`)
} else if (!findChromium()) {
  run('npx playwright install chromium')
}

// It only saves time, so a system that has no such package does without.
if (!findShell() && canUseApt) {
  spawnSync('apt-get', ['install', '-y', '-qq', 'chromium-headless-shell'], { stdio: 'inherit' })
}
