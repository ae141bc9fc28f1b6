// Runs in a worker thread, which ends when the copy is ready.
import { workerData } from 'node:worker_threads';
import { register } from 'tsx/esm/api';

register();
const { prepareCopy } = await import('./databaseFiles.ts');
prepareCopy(workerData);
