// Runs in a thread of its own, which ends with the copy.
import { workerData } from 'node:worker_threads';
import { register } from 'tsx/esm/api';

register();
const { prepareCopy } = await import('./databaseFiles.ts');
prepareCopy(workerData);
