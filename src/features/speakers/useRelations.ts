import { peopleApi } from '#models/people/api.ts';
import type { ProfileRelation } from '#models/people/relation.ts';
import { collectAllPages } from '#transport/calls/pages.ts';
import { type Loaded, useLoaded } from '#ui/status/useLoaded.ts';

/** Loads all people around the user. */
export const useRelations = (): Loaded<ProfileRelation[]> =>
  useLoaded('relations', () => collectAllPages(peopleApi.listProfileRelations));
