/*
 * Checks how `read` turns the query of a GET request into a message. Each case pairs a query with
 * a schema and the members expected from it, covering nested keys, lists, enums and large
 * integers.
 */
import type { DescMessage } from '@bufbuild/protobuf';
import { expect, test } from 'vitest';
import { DeleteDocumentTemplateRequestSchema } from '#schema/agent/summary/v1/document_requests_pb.ts';
import { ListMomentsRequestSchema } from '#schema/vorlane/moment/v1/requests_pb.ts';
import {
  ListScheduleEventsRequestSchema,
  ScheduleEventStatus,
} from '#schema/vorlane/profile/v1/schedule_pb.ts';
import type { ApiRequest } from './routeTypes.ts';
import { read } from './messages.ts';

const { SCHEDULED, DONE } = ScheduleEventStatus;

// Both spellings of a field name work, `folder_id` as well as `expectedDocumentRevision`. The
// revision is 2^53 + 1, which a JavaScript number would round, so it has to stay text until it
// becomes a bigint.
test.each<[query: string, type: DescMessage, message: object]>([
  [
    'knowledge_only=true&folder_id=7&page.offset=20&page.limit=10&unknown=1',
    ListMomentsRequestSchema,
    { knowledgeOnly: true, folderId: 7n, page: { offset: 20, limit: 10 } },
  ],
  [
    'statuses[]=SCHEDULE_EVENT_STATUS_SCHEDULED&statuses[]=3&page.page_token=50',
    ListScheduleEventsRequestSchema,
    { statuses: [SCHEDULED, DONE], page: { pageToken: '50' } },
  ],
  [
    'idempotency[key]=abc&expectedDocumentRevision=9007199254740993',
    DeleteDocumentTemplateRequestSchema,
    { idempotency: { key: 'abc' }, expectedDocumentRevision: 9007199254740993n },
  ],
])('reads the members of a message from the query %s', (query, type, message) => {
  const call = { method: 'GET', query: new URLSearchParams(query) } as ApiRequest;
  // Compares only the listed members, so for `unknown=1` this shows just that `read` doesn't
  // throw.
  expect(read(type, call)).toMatchObject(message);
});
