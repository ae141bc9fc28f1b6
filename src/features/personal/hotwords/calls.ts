/*
 * Makes the HTTP calls that list, read, create, update and delete the user's own hotwords. Replies
 * are turned into `HotwordRecord` objects here, so callers don't handle the Protobuf messages. An
 * update or a delete passes on the etag of the version that the caller knows, which lets the
 * service refuse a change to a newer one.
 */
import { type HotwordRecord, mapHotword } from '#models/speakers/hotword.ts';
import {
  CreateHotwordRequestSchema,
  type HotwordResponse,
  HotwordResponseSchema,
  ListHotwordsResponseSchema,
  UpdateHotwordRequestSchema,
} from '#schema/vorlane/profile/v1/hotword_pb.ts';
import { apiCall, messageBody, path } from '#transport/calls/apiCall.ts';
import { collectAllPages, type CursorPage } from '#transport/calls/pages.ts';
import { requirePart } from '#transport/calls/replyChecks.ts';
import { withIdempotencyKey } from '#transport/calls/withIdempotencyKey.ts';

const readPage = (pageToken?: string) =>
  apiCall('GET', '/users/me/hotwords', {
    query: { 'page.limit': 100, 'page.page_token': pageToken },
    reply: ListHotwordsResponseSchema,
    // An empty token stands for the end of the list, so a token that comes without `hasMore` is
    // not followed.
    read: ({ hotwords, pageInfo }): CursorPage<HotwordRecord> => ({
      items: hotwords.map(mapHotword),
      next_page_token: pageInfo?.hasMore ? pageInfo.nextPageToken : '',
    }),
  });

/**
 * Shared by the calls that reply with one hotword. A reply without its `hotword` part is left to
 * `requirePart`.
 */
const asHotword = {
  reply: HotwordResponseSchema,
  read: ({ hotword }: HotwordResponse) => mapHotword(requirePart(hotword, 'hotword')),
};

export const listHotwords = () => collectAllPages(readPage);

export const getHotword = (hotwordId: string) =>
  apiCall('GET', path`/users/me/hotwords/${hotwordId}`, asHotword);

export const createHotword = withIdempotencyKey(({ key }, phrase: string) =>
  apiCall('POST', '/users/me/hotwords', {
    ...asHotword,
    body: messageBody(CreateHotwordRequestSchema, { phrase, idempotency: { key } }),
  }),
);

export const updateHotword = (hotwordId: string, phrase: string, expectedEtag: string) =>
  apiCall('PUT', path`/users/me/hotwords/${hotwordId}`, {
    ...asHotword,
    body: messageBody(UpdateHotwordRequestSchema, { hotwordId, phrase, expectedEtag }),
  });

export const deleteHotword = (hotwordId: string, expectedEtag: string) =>
  apiCall('DELETE', path`/users/me/hotwords/${hotwordId}`, {
    query: { expected_etag: expectedEtag },
  });
