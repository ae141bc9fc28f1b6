/*
 * Renders the selected person: a head with the actions, the list of related people, and the
 * evidence. The person arrives twice, as the graph's record for display and as the profile's
 * record with the `etag`, the roles and the evidence. The related people aren't stored with the
 * person but are filtered from all edges on each render. Each of their rows can move the graph's
 * selection to the other person or to the edge between the two. The shared `PanelContext` is
 * passed on to these rows.
 */
import { ReferenceEvidence } from '#features/summary/evidence/ReferenceEvidence.tsx';
import { formatDate } from '#i18n/dates.ts';
import { useTranslation } from '#i18n/texts.ts';
import { profileReferencePath } from '#models/evidence/profileReferencePath.ts';
import type { ProfileRelation } from '#models/people/relation.ts';
import type { ProfileRelationEdge } from '#models/people/relationEdge.ts';
import { appRoutes } from '#routing/paths.ts';
import { Button } from '#ui/base/Button.tsx';
import { IconButton } from '#ui/base/IconButton.tsx';
import { MergeIcon, PencilIcon, PlusIcon, Trash2Icon, XIcon } from '#ui/icons/icons.ts';
import { Avatar } from '#ui/status/Avatar.tsx';
import { roleLabels } from './edit/roles.ts';
import type { GraphPerson } from './graph/graphPerson.ts';
import type { SelectionActions } from './graph/useGraphSelection.ts';
import { newestFirst } from './graphRecords.ts';

/** Props that the panels of a person and of an edge have in common. */
export interface PanelContext {
  /**
   * The edges of all people. The panel of a person picks out its own.
   */
  edges: readonly ProfileRelationEdge[];
  /** The people in the graph, by id. An edge may lead to a person who hasn't been loaded. */
  shownPeople: ReadonlyMap<string, GraphPerson>;
  /** Returns the name of a person, or a general text if the person hasn't been loaded. */
  nameOf: (relationId: string) => string;
  /** Set for sample people. */
  readOnly: boolean;
  /** Set while a person or an edge is being deleted, or while people are being merged. */
  busy: boolean;
  /**
   * While this is set, an empty list may only mean that the edges haven't arrived, and the buttons
   * that add or edit an edge are disabled.
   */
  edgesLoading: boolean;
  /** Ids of the edges that are being changed. */
  savingEdgeIds: readonly string[];
  /**
   * Offered only for edges that have an `etag`, and not for sample people.
   */
  onRemoveEdge: (edge: ProfileRelationEdge) => void;
}

interface PersonDetailPanelProps extends PanelContext, SelectionActions {
  person: GraphPerson;
  /**
   * The record of the same person as `person`. Nothing here checks that the two match.
   */
  relation: ProfileRelation;
  /** Set while this person is being saved. */
  isSaving: boolean;
  /**
   * Whether there is another person with an `etag` to merge this one with.
   */
  canMerge: boolean;
  onEdit: () => void;
  onMerge: () => void;
  onDelete: () => void;
  onNewEdge: () => void;
}

/** Shows a person's details, the people they know, and the quotes in which they were mentioned. */
export function PersonDetailPanel({
  person,
  relation,
  isSaving,
  canMerge,
  onEdit,
  onMerge,
  onDelete,
  onNewEdge,
  selectPerson,
  selectEdge,
  ...context
}: PersonDetailPanelProps) {
  const { t } = useTranslation();
  // The props that aren't named above stay together in `context`, which is spread into each
  // `RelatedPerson`. A prop that is named above no longer reaches the rows by itself, which is why
  // `selectPerson` and `selectEdge` are passed separately.
  const { edges, readOnly, busy, edgesLoading } = context;
  // A person without an `etag` is read-only.
  const isEditable = !readOnly && Boolean(relation.etag);
  // The person may be at either end of an edge. A target of the kind `person` has no id to
  // compare, so such an edge is listed only for the person it starts from.
  const related = edges.filter(
    ({ from_relation_id, to }) =>
      from_relation_id === person.id || (to.kind === 'relation' && to.relation_id === person.id),
  );
  // Tells "not loaded yet" from "none": the first shows the loading text and no count, the second
  // shows the count 0. If edges are already known during a reload, they stay visible with their
  // count.
  const areEdgesMissing = edgesLoading && related.length === 0;
  // Evidence without a quote, a time or a source has nothing to show, but is counted below.
  const evidence = newestFirst(relation.evidence).filter(
    (each) => each.quote || each.occurred_at || profileReferencePath(each),
  );
  // Spread before the other props, so that the merge and delete buttons can replace `disabled`
  // with a stricter condition. The edit button keeps this one and shows `isSaving` as its loading
  // state.
  const buttonProps = { variant: 'secondary', size: 'sm', disabled: busy } as const;

  // The chip lists the roles only if there are at least two, and otherwise shows the type from the
  // graph's record. A deletion or merge sets `busy`, which disables the edit button without
  // showing it as loading.
  return (
    <>
      <div className="vl-person-head">
        <span aria-hidden>
          <Avatar name={person.name} size={44} />
        </span>
        <div className="min-w-0">
          <h3>{person.name}</h3>
          <div className="flex flex-wrap items-center gap-x-2 gap-y-1">
            <span className={`vl-relation-chip vl-relation--${person.typeTone}`}>
              {relation.roles.length > 1 ? roleLabels(t, relation.roles) : person.type}
            </span>
            {person.alias && (
              <span className="text-xs text-muted">
                {t('profilePeople.alias', { name: person.alias })}
              </span>
            )}
          </div>
        </div>
      </div>
      {person.description && <p className="whitespace-pre-line text-muted">{person.description}</p>}
      {isEditable && (
        <div className="flex flex-wrap gap-2">
          <Button {...buttonProps} loading={isSaving && !busy} onClick={onEdit}>
            <PencilIcon size={14} />
            {t('common.edit')}
          </Button>
          <Button {...buttonProps} disabled={busy || isSaving || !canMerge} onClick={onMerge}>
            <MergeIcon size={14} />
            {t('profile.mergeRelations')}
          </Button>
          <Button {...buttonProps} disabled={busy || isSaving} onClick={onDelete}>
            <Trash2Icon size={14} />
            {t('common.delete')}
          </Button>
        </div>
      )}

      <section className="grid grid-cols-1 gap-2">
        <div className="flex flex-wrap items-center justify-between gap-2">
          <h4>
            {t('profilePeople.related')}{' '}
            {!areEdgesMissing && <span className="text-muted">{related.length}</span>}
          </h4>
          {isEditable && (
            <Button variant="ghost" size="sm" disabled={busy || edgesLoading} onClick={onNewEdge}>
              <PlusIcon size={14} />
              {t('profile.newEdge')}
            </Button>
          )}
        </div>
        {related.length === 0 && (
          <p className="text-muted">
            {t(areEdgesMissing ? 'common.loading' : 'profilePeople.noEdges')}
          </p>
        )}
        <ul className="-mx-2">
          {related.map((edge) => (
            <RelatedPerson
              key={edge.edge_id}
              {...context}
              edge={edge}
              personId={person.id}
              selectPerson={selectPerson}
              selectEdge={selectEdge}
            />
          ))}
        </ul>
      </section>

      <section className="grid grid-cols-1 gap-2">
        <h4>
          {t('profilePeople.evidence')} <span className="text-muted">{person.ev.length}</span>
        </h4>
        {person.ev.length > 0 && (
          <p className="text-xs text-muted">
            {t(readOnly ? 'profilePeople.sampleEvidence' : 'profilePeople.evidenceNewest')}
          </p>
        )}
        <ul className="grid gap-3">
          {evidence.map((each, index) => (
            <li key={index} className="vl-person-evidence">
              <div className="min-w-0 flex-1">
                {each.quote && <blockquote>{each.quote}</blockquote>}
                <span className="text-xs text-muted">{formatDate(each.occurred_at)}</span>
              </div>
              <ReferenceEvidence evidence={[each]} returnTo={appRoutes.profile} />
            </li>
          ))}
        </ul>
      </section>
    </>
  );
}

interface RelatedPersonProps extends PanelContext, SelectionActions {
  /**
   * Must have `personId` at one of its ends.
   */
  edge: ProfileRelationEdge;
  /**
   * The person whose panel is open, not the one whom the row names.
   */
  personId: string;
}

/** Shows a person from the list of related people, with the role that connects the two. */
function RelatedPerson({
  edge,
  personId,
  shownPeople,
  nameOf,
  readOnly,
  busy,
  savingEdgeIds,
  onRemoveEdge,
  selectPerson,
  selectEdge,
}: RelatedPersonProps) {
  const { t } = useTranslation();
  const { from_relation_id: fromId, to, roles, reciprocal_roles, etag } = edge;
  // Decides both which end the row names and which roles it shows.
  const isFrom = fromId === personId;
  // For an edge from a to b, this is b in the panel of a, and a in the panel of b. It is `false`
  // if the target is known only by name.
  const otherId = isFrom ? to.kind === 'relation' && to.relation_id : fromId;
  // Without an id, the name is the one written in the edge itself.
  const name = otherId ? nameOf(otherId) : to.kind === 'person' ? to.person_name : '';
  // The first button needs a loaded person to select. The second selects the edge, so it also
  // works if the other person is known only by name or hasn't been loaded. Its chip shows the
  // roles of the other person: `roles` describes the target, `reciprocal_roles` the start. If
  // there are none, a general text keeps the button labelled.
  return (
    <li className="flex items-center">
      <button
        type="button"
        className="vl-people__way flex-1"
        disabled={busy || !otherId || !shownPeople.has(otherId)}
        onClick={() => otherId && selectPerson(otherId)}
      >
        <span aria-hidden>
          <Avatar name={name} size={28} />
        </span>
        <span className="min-w-0 truncate font-medium">{name}</span>
      </button>
      <button
        type="button"
        className="vl-reach max-w-1/2"
        disabled={busy}
        onClick={() => selectEdge(edge.edge_id)}
      >
        <span className="vl-relation-chip vl-relation--me align-middle">
          {roleLabels(t, isFrom ? roles : reciprocal_roles) || t('common.view')}
        </span>
      </button>
      {!readOnly && etag && (
        <IconButton
          className="vl-reach grid size-8 place-items-center text-muted hover:text-ink"
          aria-label={t('profilePeople.removeEdge', { name })}
          disabled={busy || savingEdgeIds.includes(edge.edge_id)}
          onClick={() => onRemoveEdge(edge)}
        >
          <XIcon size={14} />
        </IconButton>
      )}
    </li>
  );
}
