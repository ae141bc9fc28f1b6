import { normalizeName } from '#base/normalizeName.ts';
import type { ProfileRelationEdgeInput } from '#models/people/calls.ts';
import type { ProfileRelationEdge } from '#models/people/relationEdge.ts';
import type { RoleType } from './roles.ts';

/** The fields of the form for an edge. */
export interface EdgeDraft extends Pick<ProfileRelationEdge, 'to'> {
  from: string;
  type: RoleType;
  /** The text that the user has entered for the role "other". */
  custom: string;
  description: string;
}

/** Returns the second person of an edge before the user has chosen or named one. */
export const emptyEnd = (kind: EdgeDraft['to']['kind']): EdgeDraft['to'] =>
  kind === 'relation' ? { kind, relation_id: '' } : { kind, person_name: '' };

/** Returns the draft of a new edge. */
export const newDraft = (from: string, kind: EdgeDraft['to']['kind']): EdgeDraft => ({
  from,
  to: emptyEnd(kind),
  type: 'colleague',
  custom: '',
  description: '',
});

export function draftOf({
  from_relation_id,
  to,
  roles: [role],
  description,
}: ProfileRelationEdge): EdgeDraft {
  return {
    from: from_relation_id,
    to,
    type: role && role.type !== 'unspecified' ? role.type : 'colleague',
    custom: role?.custom_type ?? '',
    description: description ?? '',
  };
}

/** Whether a role always applies in both directions, as between colleagues. */
const isMutual = (type: RoleType): boolean => type !== 'mentor' && type !== 'other';

/** Whether an existing edge connects the same two people with the same role. */
function isSameLink(edge: ProfileRelationEdge, { from, to, type, custom }: EdgeDraft): boolean {
  if (to.kind !== 'relation' || edge.to.kind !== 'relation') return false;
  const ends = [edge.from_relation_id, edge.to.relation_id];
  const [first, last] = isMutual(type) && ends[0] !== from ? ends.toReversed() : ends;
  const hasRole = edge.roles.some(
    (role) => role.type === type && (type !== 'other' || role.custom_type === custom.trim()),
  );
  return first === from && last === to.relation_id && hasRole;
}

/**
 * Whether another edge already connects the two people with the same role. If `edited` does so itself, the user may
 * still change its note.
 */
export const repeatsEdge = (
  draft: EdgeDraft,
  edges: readonly ProfileRelationEdge[],
  edited?: ProfileRelationEdge,
): boolean =>
  !(edited && isSameLink(edited, draft)) && edges.some((edge) => isSameLink(edge, draft));

/** Whether the draft names two different people and a role. */
export function isComplete({ from, to, type, custom }: EdgeDraft): boolean {
  const target = to.kind === 'relation' ? to.relation_id : normalizeName(to.person_name);
  const hasRole = type !== 'other' || custom.trim() !== '';
  return from !== '' && target !== '' && target !== from && hasRole;
}

/** Converts the fields of the form to an edge. The form shows only the first role of `edge`. */
export function readDraft(
  { from, to, type, custom, description }: EdgeDraft,
  edge?: ProfileRelationEdge,
): ProfileRelationEdgeInput {
  const role = type === 'other' ? { type, custom_type: custom.trim() } : { type };
  const { roles = [], reciprocal_roles = [] } = edge ?? {};
  const isOtherType = edge !== undefined && draftOf(edge).type !== type;
  return {
    from_relation_id: from,
    to: to.kind === 'person' ? { ...to, person_name: normalizeName(to.person_name) } : to,
    roles: [role, ...roles.slice(1)],
    // With a new type, the first person's old role for the second one is wrong.
    reciprocal_roles: isOtherType
      ? [...(isMutual(type) ? [role] : []), ...reciprocal_roles.slice(1)]
      : reciprocal_roles,
    description: description.trim() || undefined,
  };
}
