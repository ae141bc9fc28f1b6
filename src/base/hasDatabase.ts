/** Whether this device has the database: to open it would make it. */
export async function hasDatabase(wanted: string): Promise<boolean> {
  const databases = await indexedDB.databases();
  return databases.some(({ name }) => name === wanted);
}
