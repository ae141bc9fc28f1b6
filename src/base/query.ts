/**
 * The query of a request. Empty values are not sent. A list is sent as "name[]", and a nested record as "name[member]".
 */
export type Query = Record<string, unknown> | readonly (readonly [name: string, value: string])[];

const isSent = (value: unknown): boolean => value !== undefined && value !== null && value !== '';

function pairsOf(name: string, value: unknown): [string, string][] {
  if (!isSent(value)) return [];
  if (Array.isArray(value)) return value.flatMap((item) => pairsOf(`${name}[]`, item));
  if (typeof value !== 'object') return [[name, String(value)]];
  return Object.entries(value!).flatMap(([member, inner]) => pairsOf(`${name}[${member}]`, inner));
}

export const toSearchParams = (query: Query): URLSearchParams =>
  new URLSearchParams(
    Array.isArray(query)
      ? query.map(([name, value]) => [name, value])
      : Object.entries(query).flatMap(([name, value]) => pairsOf(name, value)),
  );

/** Replaces the `page` member of a list request with flat query parameters, such as "page.limit". */
export function withPageQuery(
  request: Record<string, unknown>,
  page: Record<string, unknown>,
): Record<string, unknown> {
  const { page: _, ...members } = request;
  return { ...members, ...page };
}
