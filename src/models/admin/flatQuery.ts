import { isRecord } from '#base/isRecord.ts';

const snakeCase = (name: string) =>
  name.replace(/[A-Z]/g, (capital) => `_${capital.toLowerCase()}`);

/** The query that a request makes: {page: {pageToken: 'a'}} travels as "page.page_token=a". Empty texts stay. */
export function flatQuery(request: unknown, parent = ''): [name: string, value: string][] {
  return Object.entries(request as object).flatMap(([member, value]: [string, unknown]) => {
    if (value === undefined || value === null) return [];
    const name = parent + snakeCase(member);
    return isRecord(value) ? flatQuery(value, `${name}.`) : [[name, String(value)]];
  });
}
