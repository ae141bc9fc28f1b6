import type { ProfileRelation } from '#models/people/relation.ts';
import type { ProfileRelationEdge } from '#models/people/relationEdge.ts';
import type { useRelationEdges } from '../useRelationEdges.ts';
import { MergeRelationsDialog } from './MergeRelationsDialog.tsx';
import { RelationEdgeSheet } from './RelationEdgeSheet.tsx';
import { RelationSheet } from './RelationSheet.tsx';

/** A dialog, and the person or edge that it edits, as they were when the dialog opened. */
export type OpenedDialog =
  | { kind: 'edit' | 'merge' | 'newEdge'; relation: ProfileRelation }
  | { kind: 'editEdge'; edge: ProfileRelationEdge };

interface PeopleDialogsProps {
  opened?: OpenedDialog;
  relations: readonly ProfileRelation[];
  edgeList: ReturnType<typeof useRelationEdges>;
  onClose: () => void;
}

/** Shows the dialogs in which the user edits people and the edges between them. Only one is open at a time. */
export function PeopleDialogs({ opened, relations, edgeList, onClose }: PeopleDialogsProps) {
  const relation = opened && 'relation' in opened ? opened.relation : undefined;
  const edge = opened?.kind === 'editEdge' ? opened.edge : undefined;
  return (
    <>
      <RelationSheet relation={relation} open={opened?.kind === 'edit'} onClose={onClose} />
      <MergeRelationsDialog
        open={opened?.kind === 'merge'}
        // The person as they are now, so that the dialog closes if they have been deleted elsewhere.
        target={relations.find(({ relation_id }) => relation_id === relation?.relation_id)}
        relations={relations}
        onClose={onClose}
      />
      <RelationEdgeSheet
        open={opened?.kind === 'newEdge' || opened?.kind === 'editEdge'}
        opened={edge}
        fromId={relation?.relation_id}
        relations={relations}
        edgeList={edgeList}
        onClose={onClose}
      />
    </>
  );
}
