/** Whether a database exists on this device. Opening it to find out would create it. */
export async function hasDatabase(wantedName: string): Promise<boolean> {
  const databases = await indexedDB.databases();
  return databases.some(({ name }) => name === wantedName);
}
