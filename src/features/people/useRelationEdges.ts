import { useState } from 'react';
import { useProfileStore } from '#features/profile/profileStore.ts';
import { peopleApi } from '#models/people/api.ts';
import type { ProfileRelationEdgeInput } from '#models/people/calls.ts';
import type { ProfileRelationEdge } from '#models/people/relationEdge.ts';
import { withCursorCheck, collectAllPages } from '#transport/calls/pages.ts';
import { ignoreNotFound, isNotFoundError } from '#transport/failures/errors.ts';
import { refetchAfterConflict } from '#transport/failures/refetchAfterConflict.ts';
import { useBusyIds } from '#ui/base/useBusyIds.ts';
import { isNobodyWriting } from '#ui/environment/isNobodyWriting.ts';
import { useRevalidation } from '#ui/environment/revalidateOnReturn.ts';
import { useLatest } from '#ui/environment/useLatest.ts';
import { useLoaded } from '#ui/status/useLoaded.ts';

type Edges = readonly ProfileRelationEdge[];

const noEdges: Edges = [];

const loadEdges = (): Promise<Edges> =>
  collectAllPages(
    withCursorCheck((page_token) => peopleApi.listProfileRelationEdges({ page_token, limit: 100 })),
  );

/**
 * Returns the edges between people, and functions that change them. The edges are loaded again for each new
 * `peopleKey`. If `sampleEdges` is set, these edges are used and nothing is loaded.
 */
export function useRelationEdges(peopleKey: string, sampleEdges?: Edges) {
  // Wait until no more people are being loaded, so that the edges are loaded only once.
  const areMoreComing = useProfileStore((state) => state.loadingMoreRelations);
  const { value, loading, error, reload, refresh, change } = useLoaded(
    sampleEdges || areMoreComing ? undefined : peopleKey,
    loadEdges,
  );
  useRevalidation(refresh, { canRefresh: () => value !== undefined && isNobodyWriting() });
  // Keep the last edges while new ones are loading. The user may be editing one of them.
  const [lastValue, setLastValue] = useState(value);
  if (value && value !== lastValue) setLastValue(value);

  // The people may change while an edge is being saved. The edge must then be added to the edges that are loaded since.
  const latestChange = useLatest(change);
  /** Ids of the edges that are being changed. */
  const [savingIds, whileSaving] = useBusyIds<string>();

  const storeEdge = (edge: ProfileRelationEdge) =>
    latestChange.current((edges) => {
      const index = edges.findIndex(({ edge_id }) => edge_id === edge.edge_id);
      return index < 0 ? [...edges, edge] : edges.with(index, edge);
    });
  const removeEdge = (id: string) =>
    latestChange.current((edges) => edges.filter(({ edge_id }) => edge_id !== id));

  const catchUp = (failure: unknown, { edge_id: id }: ProfileRelationEdge) =>
    refetchAfterConflict(failure, {
      read: () => peopleApi.getProfileRelationEdge(id),
      put: storeEdge,
      drop: () => removeEdge(id),
    });

  async function saveEdge(
    input: ProfileRelationEdgeInput,
    formId: string,
    edge?: ProfileRelationEdge,
  ): Promise<void> {
    const saved = edge
      ? peopleApi.updateProfileRelationEdge(edge.edge_id, input, edge.etag)
      : peopleApi.createProfileRelationEdge(input, formId);
    try {
      storeEdge(await saved);
    } catch (failure) {
      if (edge) await catchUp(failure, edge);
      // Another device may have deleted one of the two people.
      if (isNotFoundError(failure)) await useProfileStore.getState().loadProfile({ force: true });
      throw failure;
    }
  }

  return {
    edges: sampleEdges ?? value ?? lastValue ?? noEdges,
    loading: loading || areMoreComing,
    error,
    reload,
    savingIds,
    /** Changes `edge`, or creates a new edge if `edge` is undefined. */
    save: (input: ProfileRelationEdgeInput, formId: string, edge?: ProfileRelationEdge) =>
      edge
        ? whileSaving(edge.edge_id, () => saveEdge(input, formId, edge))
        : saveEdge(input, formId),
    async remove(edge: ProfileRelationEdge): Promise<void> {
      try {
        await peopleApi.deleteProfileRelationEdge(edge.edge_id, edge.etag).catch(ignoreNotFound);
        removeEdge(edge.edge_id);
      } catch (failure) {
        await catchUp(failure, edge);
        throw failure;
      }
    },
  };
}
