import { deleteDB } from 'idb';
import { beforeEach, vi } from 'vitest';

async function emptyStorage(): Promise<void> {
  localStorage.clear();
  sessionStorage.clear();
  const databases = await indexedDB.databases();
  await Promise.all(databases.map(({ name }) => deleteDB(name!)));
}

// Browser tests share one origin: each file starts with what a first visit finds.
await emptyStorage();

// So does a second try, or it would fail over what the first one has left.
beforeEach(async ({ task }) => {
  if (!task.result?.retryCount) return;
  vi.useRealTimers();
  vi.unstubAllGlobals();
  await emptyStorage();
});
