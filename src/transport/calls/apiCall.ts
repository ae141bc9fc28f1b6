import type { DescMessage, MessageInitShape, MessageShape } from '@bufbuild/protobuf';
import { create, fromJson, toJson } from '#schema/runtime.ts';
import { apiClient } from './clients.ts';
import type { HttpClient } from '#transport/http/httpClient.ts';
import type { HttpAnswer, HttpMethod, RequestSettings } from '#transport/http/httpRequest.ts';
import { lenientReadOptions, readAnswer } from './replyChecks.ts';
import { sharedGet } from './sharedGet.ts';

interface Call<Reply extends DescMessage, Result> extends RequestSettings {
  /** A plain record in the service's own spelling, or a message by `messageBody`. */
  body?: unknown;
  /** The message that the service answers. Without one the answer is not read. */
  reply?: Reply;
  /** An answer without a body is a message that holds nothing, not a fault. */
  mayBeEmpty?: boolean;
  /** Makes the result out of the reply, and fails when a part that it needs is missing: see `requirePart`. */
  read?: (reply: MessageShape<Reply>, answer: HttpAnswer) => Result;
  /** Only for GET: equal reads that are under way at the same time share one request. */
  shared?: boolean;
  /** Another client than that of the signed-in session. */
  client?: HttpClient;
}

/**
 * One call to the service. A group of calls is an object that reads like a table:
 *
 *     export const hotwordApi = {
 *       getHotword: (id: string) =>
 *         apiCall('GET', path`/users/me/hotwords/${id}`, {
 *           reply: GetHotwordResponseSchema,
 *           read: ({ hotword }) => mapHotword(requirePart(hotword, 'hotword')),
 *         }),
 *       createHotword: (phrase: string, key: string) =>
 *         apiCall('POST', '/users/me/hotwords', {
 *           body: messageBody(CreateHotwordRequestSchema, { phrase, idempotency: { key } }),
 *           reply: CreateHotwordResponseSchema,
 *           read: ({ hotword }) => mapHotword(requirePart(hotword, 'hotword')),
 *         }),
 *       deleteHotword: (id: string, expectedEtag: string) =>
 *         apiCall('DELETE', path`/users/me/hotwords/${id}`, { query: { expected_etag: expectedEtag } }),
 *     };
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
  const answer = shared
    ? await sharedGet(path, query)
    : await client.request({ method, url: path, query, data: body, ...settings });
  if (!reply) return undefined;
  if (mayBeEmpty) answer.data ||= {};
  return readAnswer(answer, (json) => read(fromJson(reply, json, lenientReadOptions), answer));
}

/** Addresses read ".." as a step upwards, even where its dots are encoded once. */
const encoded = (id: string) =>
  encodeURIComponent(/^\.{1,2}$/.test(id) ? id.replaceAll('.', '%2E') : id);

/** Writes a path with its ids encoded: path`/todos/${id}`. */
export const path = (parts: TemplateStringsArray, ...ids: (string | number | bigint)[]): string =>
  String.raw({ raw: parts }, ...ids.map((id) => encoded(String(id))));

/** The body, or the query, that a message makes. Members at their defaults are left out. */
export const messageBody = <Type extends DescMessage>(
  type: Type,
  members?: MessageInitShape<Type>,
) => toJson(type, create(type, members));

/** The same for the calls that want their members in the service's own spelling. */
export const declaredBody = <Type extends DescMessage>(
  type: Type,
  members?: MessageInitShape<Type>,
) => toJson(type, create(type, members), { fieldNames: true });

/** The body that the caller's own JSON makes. A misspelt member fails here, before anything is sent. */
export const checkedBody = (type: DescMessage, json: unknown) => toJson(type, fromJson(type, json));
