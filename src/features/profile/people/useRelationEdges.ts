/*
 * Loads the edges page by page until all are there, unless the caller gives them. Saving and
 * removing call the service first and then write the result into the held list with `replace`, so
 * the list is not loaded again after a change. A change that fails leaves the list alone, except
 * that a stale edge is exchanged for its current copy.
 */
import { peopleApi } from '#features/people/api.ts';
import type { ProfileRelationEdgeInput } from '#features/people/calls.ts';
import type { ProfileRelationEdge } from '#features/people/relationEdge.ts';
import { collectAllPages } from '#transport/calls/pages.ts';
import { isStaleEditError } from '#transport/failures/errors.ts';
import { useLoaded } from '#ui/status/useLoaded.ts';

/**
 * Shared, so that `edges` stays the same array from render to render while nothing is loaded.
 */
const none: readonly ProfileRelationEdge[] = [];

/** How the user's people know each other, or the given ones, and what changes it. */
export function useRelationEdges(given?: readonly ProfileRelationEdge[]) {
  const { value, loading, error, reload, replace } = useLoaded(given ? undefined : 'edges', () =>
    collectAllPages((page_token) => peopleApi.listProfileRelationEdges({ page_token, limit: 100 })),
  );
  const edges: readonly ProfileRelationEdge[] = given ?? value ?? none;

  function put(edge: ProfileRelationEdge): void {
    // A known edge is exchanged in its place, which keeps the order of the list; an unknown one
    // goes to the end.
    const isKnown = edges.some(({ edge_id }) => edge_id === edge.edge_id);
    replace(
      isKnown
        ? edges.map((each) => (each.edge_id === edge.edge_id ? edge : each))
        : [...edges, edge],
    );
  }

  /** After a change that was made against an old copy, the next one has the new copy. */
  async function against<Result>(
    { edge_id }: ProfileRelationEdge,
    change: Promise<Result>,
  ): Promise<Result> {
    try {
      return await change;
    } catch (failure) {
      // Only a stale edit fetches the edge again, so that the next try sends the current etag. If
      // this fetch fails as well, its error is dropped: the caller gets the failure of the change
      // itself either way.
      const fresh =
        isStaleEditError(failure) &&
        (await peopleApi.getProfileRelationEdge(edge_id).catch(() => undefined));
      if (fresh) put(fresh);
      throw failure;
    }
  }

  return {
    edges,
    loading,
    error,
    reload,
    async save(input: ProfileRelationEdgeInput, edge?: ProfileRelationEdge): Promise<void> {
      put(
        edge
          ? await against(edge, peopleApi.updateProfileRelationEdge(edge.edge_id, input, edge.etag))
          : await peopleApi.createProfileRelationEdge(input),
      );
    },
    async remove(edge: ProfileRelationEdge): Promise<void> {
      await against(edge, peopleApi.deleteProfileRelationEdge(edge.edge_id, edge.etag));
      replace(edges.filter(({ edge_id }) => edge_id !== edge.edge_id));
    },
  };
}
