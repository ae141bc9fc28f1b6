// Runs in a worker thread, which ends when the backup is ready.
import { workerData } from 'node:worker_threads';
import { register } from 'tsx/esm/api';

register();
const { prepareNewBackup } = await import('./backupFile.ts');
prepareNewBackup(workerData);
