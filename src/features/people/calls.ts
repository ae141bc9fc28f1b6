/*
 * Requests one page of relations, turns each entry of the reply into the app's own form and passes
 * the list with the page info to `toCursorPage`.
 */
import { ListProfileRelationsResponseSchema } from '#schema/vorlane/profile/v1/relation_pb.ts';
import { apiCall } from '#transport/calls/apiCall.ts';
import { toCursorPage } from '#transport/calls/pages.ts';
import { mapProfileRelation } from './relation.ts';

export const listProfileRelations = (pageToken?: string) =>
  apiCall('GET', '/profile/relations', {
    query: { 'page.page_token': pageToken },
    reply: ListProfileRelationsResponseSchema,
    read: ({ relations, pageInfo }) => toCursorPage(relations.map(mapProfileRelation), pageInfo),
  });
