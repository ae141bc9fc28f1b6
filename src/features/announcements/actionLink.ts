/** The address that an announcement leads to; nothing for one that is not a whole https address. */
export function actionLink(address = ''): string | undefined {
  try {
    const { protocol, href } = new URL(address);
    return protocol === 'https:' ? href : undefined;
  } catch {
    return undefined;
  }
}
