/*
 * Turns the relations and their edges into records for the graph, and connects the graph with its
 * detail panels and dialogs. The graph card calls back with the selected person or edge, the
 * matching full record is looked up, and its panel is rendered with a shared `PanelContext`. A
 * panel opens a dialog by setting `opened`, which `PeopleDialogs` then shows. Sample edges make
 * the whole workspace read-only.
 */
import { useMemo } from 'react';
import { useProfileStore } from '#features/profile/profileStore.ts';
import { useTranslation } from '#i18n/texts.ts';
import type { ProfileRelation } from '#models/people/relation.ts';
import type { ProfileRelationEdge } from '#models/people/relationEdge.ts';
import { useEdited } from '#ui/saving/useEdited.ts';
import { LoadFailedView } from '#ui/status/LoadFailedView.tsx';
import { MoreButton } from '#ui/status/MoreButton.tsx';
import { useSaving } from '#ui/toast/useSaving.ts';
import { EdgeDetailPanel } from './EdgeDetailPanel.tsx';
import { type OpenedDialog, PeopleDialogs } from './edit/PeopleDialogs.tsx';
import { usePeopleRemoval } from './edit/usePeopleRemoval.ts';
import { PeopleGraphCard } from './graph/PeopleGraphCard.tsx';
import { graphEdge, graphPerson } from './graphRecords.ts';
import { type PanelContext, PersonDetailPanel } from './PersonDetailPanel.tsx';
import { useRelationEdges } from './useRelationEdges.ts';

interface PeopleWorkspaceProps {
  relations: readonly ProfileRelation[];
  userName: string;
  /** Edges between sample people. If set, nothing can be changed. */
  sampleEdges?: readonly ProfileRelationEdge[];
  /**
   * Has no effect while `sampleEdges` is set.
   */
  onAdd?: () => void;
  /** Animates the graph after the user has opened or left the sample people. */
  transition?: 'enter' | 'leave';
  /** Shows sample people. Set only if the user has no people yet. */
  onPreview?: () => void;
  /**
   * Set only while the sample people are shown.
   */
  onExitPreview?: () => void;
}

/** Shows the user's people and the edges between them as a graph, and lets the user edit both. */
export function PeopleWorkspace({
  relations,
  userName,
  sampleEdges,
  onAdd,
  ...preview
}: PeopleWorkspaceProps) {
  const { t } = useTranslation();
  // The edges are loaded again when the list of people changes.
  const peopleKey = JSON.stringify(relations.map(({ relation_id }) => relation_id).sort());
  // The ids in the key are sorted, so the same people in another order, such as b, a instead of a,
  // b, give the same key. `map` has made a new array, so the sort doesn't reorder `relations`.
  const edgeList = useRelationEdges(peopleKey, sampleEdges);
  const { edges } = edgeList;
  const saving = useSaving();
  // Removals get the same `save` whose state is part of `busy` below.
  const { confirmDialog, removeEdge, removePerson } = usePeopleRemoval(
    saving.save,
    edgeList.remove,
  );
  const busy = useProfileStore((state) => state.savingResource) || saving.saving;
  const savingIds = useProfileStore((state) => state.savingIds);
  // This describes the user's own profile, even while sample people are shown. That is why it is
  // combined with `!readOnly` wherever it is used below.
  const hasMore = useProfileStore((state) => state.relationsCursor.hasMore);
  // Read through `getState`, so this line subscribes to nothing and causes no render.
  const { loadAllRelations } = useProfileStore.getState();
  const readOnly = sampleEdges !== undefined;
  // `opening` is the key of `PeopleDialogs`: when it changes, React mounts the dialogs anew,
  // without the input of the previous one.
  const { opening, edited: opened, edit: open, close } = useEdited<OpenedDialog>();

  // Memoized so that renders for other reasons, such as a change of `busy`, pass the same array to
  // the graph.
  const people = useMemo(
    () => relations.map((relation) => graphPerson(t, relation)),
    [relations, t],
  );
  const graphEdges = useMemo(() => edges.map((edge) => graphEdge(t, edge)), [edges, t]);
  const shownPeople = new Map(people.map((person) => [person.id, person]));
  const context: PanelContext = {
    edges,
    shownPeople,
    nameOf: (id) => shownPeople.get(id)?.name ?? t('profilePeople.unknownPerson'),
    readOnly,
    busy,
    edgesLoading: edgeList.loading,
    savingEdgeIds: edgeList.savingIds,
    onRemoveEdge: removeEdge,
  };

  // A change of the selection also closes the dialog, since it was opened for what was selected
  // before.
  return (
    <>
      {confirmDialog}
      {edgeList.error !== undefined && (
        <LoadFailedView
          variant="inline"
          cause={edgeList.error}
          onRetry={edgeList.reload}
          className="mb-3"
        />
      )}
      <PeopleGraphCard
        {...preview}
        people={people}
        edges={graphEdges}
        userName={userName || t('profile.me')}
        hasMore={!readOnly && hasMore}
        onAdd={readOnly ? undefined : onAdd}
        busy={busy}
        loading={edgeList.loading}
        onSelectionChange={close}
        onSearch={readOnly ? undefined : loadAllRelations}
        renderPerson={(person, actions) => {
          // Relies on `graphPerson` keeping `relation_id` as the id, and on the graph calling this
          // only for people it was given.
          const relation = relations.find(({ relation_id }) => relation_id === person.id)!;
          const openFor = (kind: 'edit' | 'merge' | 'newEdge') => () => {
            // For a merge or a new edge, the user chooses a second person, who may not have been loaded yet.
            if (kind !== 'edit') void loadAllRelations();
            // The load isn't awaited. The dialog opens at once, and gets the current people
            // through its `relations` prop.
            open({ kind, relation });
          };
          // A merge needs a second person who has an `etag`. With one person in the list, or with
          // only read-only others, `canMerge` is false.
          return (
            <PersonDetailPanel
              {...context}
              {...actions}
              person={person}
              relation={relation}
              isSaving={savingIds.includes(person.id)}
              canMerge={relations.some((other) => other !== relation && other.etag)}
              onEdit={openFor('edit')}
              onMerge={openFor('merge')}
              onNewEdge={openFor('newEdge')}
              onDelete={() => void removePerson(relation)}
            />
          );
        }}
        renderEdge={({ id }, selectPerson) => {
          // Leads from the graph's edge back to the full record, and relies on `graphEdge` keeping
          // `edge_id` as the id.
          const edge = edges.find(({ edge_id }) => edge_id === id)!;
          return (
            <EdgeDetailPanel
              {...context}
              edge={edge}
              selectPerson={selectPerson}
              onEdit={() => open({ kind: 'editEdge', edge })}
            />
          );
        }}
      />
      {!readOnly && hasMore && <MorePeople disabled={busy} />}
      <PeopleDialogs
        key={opening}
        opened={opened}
        relations={relations}
        edgeList={edgeList}
        onClose={close}
      />
    </>
  );
}

/** Shows a button that loads more people, because the profile contains only the first ones. */
function MorePeople({ disabled }: { disabled: boolean }) {
  const { t } = useTranslation();
  // Selected here and not in the workspace, so that a change of these values alone renders only
  // the button again.
  const loading = useProfileStore((state) => state.loadingMoreRelations);
  const error = useProfileStore((state) => state.error);
  const loadMore = useProfileStore((state) => state.loadMoreRelations);
  // `disabled` is withheld while more people load, which leaves it to `MoreButton` to show that
  // state.
  return (
    <div className="mt-3 grid justify-items-center">
      <MoreButton
        label={t('common.loadMore')}
        list={{ more: { loading, error }, loadMore }}
        disabled={disabled && !loading}
      />
    </div>
  );
}
