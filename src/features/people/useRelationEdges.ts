import { useState } from 'react';
import { useProfileStore } from '#features/profile/profileStore.ts';
import { peopleApi } from '#models/people/api.ts';
import type { ProfileRelationEdgeInput } from '#models/people/calls.ts';
import type { ProfileRelationEdge } from '#models/people/relationEdge.ts';
import { withCursorCheck, collectAllPages } from '#transport/calls/pages.ts';
import { isNotFoundError } from '#transport/failures/errors.ts';
import { refetchAfterConflict } from '#transport/failures/refetchAfterConflict.ts';
import { isNobodyWriting } from '#ui/environment/isNobodyWriting.ts';
import { useRevalidation } from '#ui/environment/revalidateOnReturn.ts';
import { useLoaded } from '#ui/status/useLoaded.ts';

const none: readonly ProfileRelationEdge[] = [];

const readEdges = () =>
  collectAllPages(
    withCursorCheck((page_token) => peopleApi.listProfileRelationEdges({ page_token, limit: 100 })),
  );

/**
 * Returns the edges between people, and functions that change them. If `given` is set, these edges are used and nothing
 * is loaded.
 */
export function useRelationEdges(people: string, given?: readonly ProfileRelationEdge[]) {
  // Wait until no more people are being loaded, so that the edges are loaded only once.
  const areMoreComing = useProfileStore((state) => state.loadingMoreRelations);
  const { value, loading, error, reload, refresh, replace } = useLoaded(
    given || areMoreComing ? undefined : people,
    readEdges,
  );
  useRevalidation(refresh, { canRefresh: () => value !== undefined && isNobodyWriting() });
  // Keep the last edges while new ones are loading. The user may be editing one of them.
  const [last, setLast] = useState(value);
  if (value && value !== last) setLast(value);
  const edges: readonly ProfileRelationEdge[] = given ?? value ?? last ?? none;

  function put(edge: ProfileRelationEdge): void {
    const isKnown = edges.some(({ edge_id }) => edge_id === edge.edge_id);
    replace(
      isKnown
        ? edges.map((each) => (each.edge_id === edge.edge_id ? edge : each))
        : [...edges, edge],
    );
  }

  const drop = (id: string) => replace(edges.filter(({ edge_id }) => edge_id !== id));

  const catchUp = (failure: unknown, { edge_id: id }: ProfileRelationEdge) =>
    refetchAfterConflict(failure, {
      read: () => peopleApi.getProfileRelationEdge(id),
      put,
      drop: () => drop(id),
    });

  return {
    edges,
    loading: loading || areMoreComing,
    error,
    reload,
    async save(
      input: ProfileRelationEdgeInput,
      form: string,
      edge?: ProfileRelationEdge,
    ): Promise<void> {
      const saved = edge
        ? peopleApi.updateProfileRelationEdge(edge.edge_id, input, edge.etag)
        : peopleApi.createProfileRelationEdge(input, form);
      try {
        put(await saved);
      } catch (failure) {
        if (edge) await catchUp(failure, edge);
        throw failure;
      }
    },
    async remove(edge: ProfileRelationEdge): Promise<void> {
      try {
        await peopleApi.deleteProfileRelationEdge(edge.edge_id, edge.etag);
      } catch (failure) {
        if (!isNotFoundError(failure)) {
          await catchUp(failure, edge);
          throw failure;
        }
      }
      drop(edge.edge_id);
    },
  };
}
