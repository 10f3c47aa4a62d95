import { spawn } from 'node:child_process'

// Runs commands at once, prints what each said when it has ended, and fails if one of them did.

async function run(command: string) {
  const child = spawn(command, { shell: true, stdio: ['ignore', 'pipe', 'pipe'] })
  const output: Buffer[] = []
  for (const stream of [child.stdout, child.stderr]) stream.on('data', (part) => output.push(part))
  const code = await new Promise<number | null>((resolve) => child.once('close', resolve))
  process.stdout.write(Buffer.concat(output))
  return code === 0
}

const ends = await Promise.all(process.argv.slice(2).map(run))
process.exitCode = ends.every(Boolean) ? 0 : 1
