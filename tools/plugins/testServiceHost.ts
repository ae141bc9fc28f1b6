import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { startService } from '../../service/service.ts';

// This process runs all local services of a test run. It starts a new service for each message from its parent process.
const folders: string[] = [];

process.on('message', async (request) => {
  const data = mkdtempSync(join(tmpdir(), 'vorlane-service-'));
  folders.push(data);
  const { port } = await startService({ data, port: 0, scriptable: true });
  process.send!({ request, port });
});
process.on('disconnect', () => {
  for (const data of folders) rmSync(data, { recursive: true, force: true });
  process.exit();
});
