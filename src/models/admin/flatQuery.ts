import { isRecord } from '#base/isRecord.ts';

const snakeCase = (name: string) =>
  name.replace(/[A-Z]/g, (capital) => `_${capital.toLowerCase()}`);

/**
 * Flattens a request into query parameters: `{ page: { pageToken: 'a' } }` becomes `page.page_token=a`. Empty strings
 * are kept.
 */
export function flatQuery(request: unknown, parent = ''): [name: string, value: string][] {
  return Object.entries(request as object).flatMap(([member, value]: [string, unknown]) => {
    if (value === undefined || value === null) return [];
    const name = parent + snakeCase(member);
    return isRecord(value) ? flatQuery(value, `${name}.`) : [[name, String(value)]];
  });
}
