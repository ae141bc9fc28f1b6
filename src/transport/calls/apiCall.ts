import type { DescMessage, MessageInitShape, MessageShape } from '@bufbuild/protobuf';
import { create, fromJson, toJson } from '#schema/runtime.ts';
import type { HttpClient } from '#transport/http/httpClient.ts';
import type { HttpMethod, HttpResponse, RequestSettings } from '#transport/http/httpRequest.ts';
import { apiClient } from './clients.ts';
import { lenientReadOptions, readResponse } from './replyChecks.ts';
import { sharedGet } from './sharedGet.ts';

interface Call<Reply extends DescMessage, Result> extends RequestSettings {
  /** A plain object with the service's own field names, or a message from `messageBody`. */
  body?: unknown;
  /** The type of the response. Without a type, the response isn't read. */
  reply?: Reply;
  /** Whether a response without a body counts as an empty message, and not as an error. */
  mayBeEmpty?: boolean;
  /** Creates the result from the response. Throws if a needed part is missing: see `requirePart`. */
  read?: (reply: MessageShape<Reply>, response: HttpResponse) => Result;
  /** Whether equal simultaneous calls share one request. Only for GET. */
  shared?: boolean;
  /** The HTTP client. By default, this is the client of the signed-in session. */
  client?: HttpClient;
}

/**
 * Sends a request to the service:
 *
 *     export const createHotword = (phrase: string, key: string) =>
 *       apiCall('POST', '/users/me/hotwords', {
 *         body: messageBody(CreateHotwordRequestSchema, { phrase, idempotency: { key } }),
 *         reply: CreateHotwordResponseSchema,
 *         read: ({ hotword }) => mapHotword(requirePart(hotword, 'hotword')),
 *       });
 *
 *     export const deleteHotword = (id: string, expectedEtag: string) =>
 *       apiCall('DELETE', path`/users/me/hotwords/${id}`, { query: { expected_etag: expectedEtag } });
 */
export function apiCall(method: HttpMethod, path: string, call?: Call<never, void>): Promise<void>;
export function apiCall<Reply extends DescMessage>(
  method: HttpMethod,
  path: string,
  call: Call<Reply, MessageShape<Reply>> & { reply: Reply; read?: undefined },
): Promise<MessageShape<Reply>>;
export function apiCall<Reply extends DescMessage, Result>(
  method: HttpMethod,
  path: string,
  call: Call<Reply, Result> & { reply: Reply },
): Promise<Result>;
export async function apiCall(
  method: HttpMethod,
  path: string,
  {
    query,
    body,
    reply,
    read = (message: unknown) => message,
    mayBeEmpty,
    shared,
    client = apiClient,
    ...settings
  }: Call<DescMessage, unknown> = {},
): Promise<unknown> {
  const response = shared
    ? await sharedGet(path, query)
    : await client.request({ method, url: path, query, data: body, ...settings });
  if (!reply) return undefined;
  if (mayBeEmpty) response.data ||= {};
  return readResponse(response, (json) =>
    read(fromJson(reply, json, lenientReadOptions), response),
  );
}

/**
 * Encodes an id for a URL path. An id that is only "." or ".." is encoded twice, because browsers would read it as a
 * folder.
 */
const encoded = (id: string) =>
  encodeURIComponent(/^\.{1,2}$/.test(id) ? id.replaceAll('.', '%2E') : id);

/** Builds a path with encoded ids: path`/todos/${id}`. */
export const path = (parts: TemplateStringsArray, ...ids: (string | number | bigint)[]): string =>
  String.raw({ raw: parts }, ...ids.map((id) => encoded(String(id))));

/** Returns a message as JSON, for a body or a query. Fields with default values are left out. */
export const messageBody = <Type extends DescMessage>(
  type: Type,
  members?: MessageInitShape<Type>,
) => toJson(type, create(type, members));

/** Returns a message as JSON with the field names of the schema, for calls that don't accept camelCase names. */
export const snakeCaseBody = <Type extends DescMessage>(
  type: Type,
  members?: MessageInitShape<Type>,
) => toJson(type, create(type, members), { fieldNames: true });

/** Returns JSON as a request body. Throws if the JSON has a field that the message type doesn't have. */
export const checkedBody = (type: DescMessage, json: unknown) => toJson(type, fromJson(type, json));
