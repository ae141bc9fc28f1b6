import { useMemo, useState } from 'react';
import type { ProfileRelation } from '#records/people/relation.ts';
import type { ProfileRelationEdge } from '#records/people/relationEdge.ts';
import { useTranslation } from '#texts/texts.ts';
import { EditorSheet } from '#ui/saving/EditorSheet.tsx';
import { useConfirm } from '#ui/sheet/useConfirm.tsx';
import { LoadFailedView } from '#ui/status/LoadFailedView.tsx';
import { MoreButton } from '#ui/status/MoreButton.tsx';
import { useSaving } from '#ui/toast/useSaving.ts';
import { useProfileStore } from '#features/profile/profileStore.ts';
import { useToldChange } from '#features/profile/useToldChange.ts';
import { EdgeDetailPanel } from './EdgeDetailPanel.tsx';
import { MergeRelationsDialog } from './edit/MergeRelationsDialog.tsx';
import { RelationEdgeForm } from './edit/RelationEdgeForm.tsx';
import { RelationSheet } from './edit/RelationSheet.tsx';
import { PeopleGraphCard } from './graph/PeopleGraphCard.tsx';
import { graphEdge, graphPerson } from './graphRecords.ts';
import { type PanelContext, PersonDetailPanel } from './PersonDetailPanel.tsx';
import { useRelationEdges } from './useRelationEdges.ts';

interface PeopleWorkspaceProps {
  relations: readonly ProfileRelation[];
  userName: string;
  /** Shown in place of the user's own; then nothing can be changed. */
  sampleEdges?: readonly ProfileRelationEdge[];
  onAdd?: () => void;
  transition?: 'enter' | 'leave';
  onPreview?: () => void;
  onExitPreview?: () => void;
}

/** What lies over the graph. */
type Opened =
  | { kind: 'edit' | 'merge' | 'newEdge'; relation: ProfileRelation }
  | { kind: 'editEdge'; edgeId: string };

/** The user's people, how they know each other, and all that can be changed about it. */
export function PeopleWorkspace({
  relations,
  userName,
  sampleEdges,
  onAdd,
  transition,
  onPreview,
  onExitPreview,
}: PeopleWorkspaceProps) {
  const { t } = useTranslation();
  // Other people have other edges.
  const subject = JSON.stringify(relations.map(({ relation_id }) => relation_id).sort());
  const { edges, loading, error, reload, save, remove } = useRelationEdges(subject, sampleEdges);
  const [opened, setOpened] = useState<Opened>();
  const close = () => setOpened(undefined);
  const [confirm, confirmDialog] = useConfirm();
  const saving = useSaving();
  const told = useToldChange();
  const isStoreSaving = useProfileStore((state) => state.savingResource);
  const isLoadingMore = useProfileStore((state) => state.loadingMoreRelations);
  const loadError = useProfileStore((state) => state.error);
  const loadMore = useProfileStore((state) => state.loadMoreRelations);
  const hasMore = useProfileStore((state) => state.relationsCursor.hasMore);
  const busy = isStoreSaving || isLoadingMore || saving.saving;
  const readOnly = sampleEdges !== undefined;

  const people = useMemo(
    () => relations.map((relation) => graphPerson(t, relation)),
    [relations, t],
  );
  const graphEdges = useMemo(() => edges.map((edge) => graphEdge(t, edge)), [edges, t]);
  const byId = useMemo(() => new Map(people.map((person) => [person.id, person])), [people]);
  const relationOf = (id?: string) => relations.find(({ relation_id }) => relation_id === id);

  const deletion = { confirmLabel: t('common.delete'), danger: true };

  async function removeEdge(edge: ProfileRelationEdge): Promise<void> {
    const question = {
      title: t('profile.deleteEdge'),
      description: t('profile.deleteEdgeConfirm'),
      ...deletion,
    };
    if (await confirm(question)) await saving.save(() => remove(edge), t('common.deleteFailed'));
  }

  async function removePerson({ relation_id, person_name }: ProfileRelation): Promise<void> {
    const title = t('profile.deleteRelationConfirm', { name: person_name });
    if (!(await confirm({ title, ...deletion }))) return;
    const { deleteRelation } = useProfileStore.getState();
    await told(deleteRelation(relation_id), t('common.deleteFailed'));
  }

  const context: PanelContext = {
    edges,
    nameOf: (id) => byId.get(id)?.name ?? t('profilePeople.unknownPerson'),
    isShown: (id) => byId.has(id),
    readOnly,
    busy,
    edgesLoading: loading,
    onRemoveEdge: removeEdge,
  };
  const openedRelation = opened && 'relation' in opened ? opened.relation : undefined;
  const openedId = openedRelation?.relation_id;
  const edgeId = opened && 'edgeId' in opened ? opened.edgeId : undefined;
  const editedEdge = edges.find(({ edge_id }) => edge_id === edgeId);

  return (
    <>
      {confirmDialog}
      {error !== undefined && (
        <LoadFailedView variant="inline" cause={error} onRetry={reload} className="mb-3" />
      )}
      <PeopleGraphCard
        subject={subject}
        people={people}
        edges={graphEdges}
        userName={userName || t('profile.me')}
        onAdd={readOnly ? undefined : onAdd}
        busy={busy}
        loading={loading}
        transition={transition}
        onPreview={onPreview}
        onExitPreview={onExitPreview}
        onSelectionChange={close}
        renderPerson={(person, ways) => {
          const relation = relationOf(person.id)!;
          const openFor = (kind: 'edit' | 'merge' | 'newEdge') => () =>
            setOpened({ kind, relation });
          return (
            <PersonDetailPanel
              {...context}
              {...ways}
              person={person}
              relation={relation}
              canMerge={relations.some((other) => other !== relation && other.etag)}
              onEdit={openFor('edit')}
              onMerge={openFor('merge')}
              onNewEdge={openFor('newEdge')}
              onDelete={() => void removePerson(relation)}
            />
          );
        }}
        renderEdge={({ id }, selectPerson) => (
          <EdgeDetailPanel
            {...context}
            edge={edges.find(({ edge_id }) => edge_id === id)!}
            selectPerson={selectPerson}
            typeOf={(relationId) => byId.get(relationId)?.type}
            onEdit={() => setOpened({ kind: 'editEdge', edgeId: id! })}
          />
        )}
      />
      {!readOnly && hasMore && (
        <div className="mt-3 grid justify-items-center">
          <MoreButton
            label={t('common.loadMore')}
            list={{ more: { loading: isLoadingMore, error: loadError }, loadMore }}
            disabled={busy && !isLoadingMore}
          />
        </div>
      )}
      <RelationSheet relation={openedRelation} open={opened?.kind === 'edit'} onClose={close} />
      <MergeRelationsDialog
        target={opened?.kind === 'merge' ? relationOf(openedId) : undefined}
        relations={relations}
        onClose={close}
      />
      <EditorSheet
        kind="relation"
        open={opened?.kind === 'newEdge' || edgeId !== undefined}
        title={t(editedEdge ? 'profile.editEdge' : 'profile.newEdge')}
        saving={saving.saving}
        onClose={close}
      >
        <RelationEdgeForm
          key={edgeId ?? openedId}
          edge={editedEdge}
          relations={relations}
          fromId={openedId}
          saving={saving.saving || loading}
          onCancel={close}
          onSubmit={async (input) => {
            const isSaved = await saving.save(
              () => save(input, editedEdge),
              t('common.saveFailed'),
            );
            if (isSaved) close();
            return isSaved;
          }}
        />
      </EditorSheet>
    </>
  );
}
