// Browser tests share one origin: each file starts with what a first visit finds.
localStorage.clear();
sessionStorage.clear();
for (const { name } of await indexedDB.databases()) {
  await new Promise<void>((resolve) => {
    const removal = indexedDB.deleteDatabase(name!);
    removal.onsuccess = removal.onerror = removal.onblocked = () => resolve();
  });
}
