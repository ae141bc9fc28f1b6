import { changeFailure } from '#features/profile/changeFailure.ts';
import { useTranslation } from '#i18n/texts.ts';
import type { ProfileRelation } from '#models/people/relation.ts';
import type { ProfileRelationEdge } from '#models/people/relationEdge.ts';
import { EditorSheet } from '#ui/saving/EditorSheet.tsx';
import { useSaving } from '#ui/toast/useSaving.ts';
import type { useRelationEdges } from '../useRelationEdges.ts';
import { RelationEdgeForm } from './RelationEdgeForm.tsx';

interface RelationEdgeSheetProps {
  open: boolean;
  /** The edge to edit, as it was when the sheet opened. Undefined for a new edge. */
  opened?: ProfileRelationEdge;
  /** Id of the person from whom a new edge starts. */
  fromId?: string;
  relations: readonly ProfileRelation[];
  edgeList: ReturnType<typeof useRelationEdges>;
  onClose: () => void;
}

/** Edits an edge in a dialog. If the edge has been deleted elsewhere, saving creates it again. */
export function RelationEdgeSheet({
  open,
  opened,
  fromId,
  relations,
  edgeList,
  onClose,
}: RelationEdgeSheetProps) {
  const { t } = useTranslation();
  const { saving, save } = useSaving();
  const edge = edgeList.edges.find(({ edge_id }) => edge_id === opened?.edge_id);
  return (
    <EditorSheet
      hidesWhileSaving
      open={open}
      title={t(edge ? 'profile.editEdge' : 'profile.newEdge')}
      saving={saving}
      onClose={onClose}
    >
      <RelationEdgeForm
        edge={edge ?? (opened && { ...opened, etag: '' })}
        relations={relations}
        edges={edgeList.edges}
        fromId={fromId}
        saving={saving}
        onCancel={onClose}
        onSubmit={async (input, formId) => {
          const isSaved = await save(
            () => edgeList.save(input, formId, edge),
            (failure) => changeFailure(failure, t('common.saveFailed')),
          );
          if (isSaved) onClose();
          return isSaved;
        }}
      />
    </EditorSheet>
  );
}
