import { createContext, type RefObject, useContext, useMemo } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import type { EditableTranscriptSegment } from '#models/transcripts/editableTranscript.ts';
import { EditableRegion } from '#ui/markdownEditor/EditableRegion.tsx';
import { DocumentText } from '../DocumentText.tsx';
import { type EditedSegment, TranscriptSegmentEditor } from './TranscriptSegmentEditor.tsx';
import type { TranscriptEditing } from './useTranscriptEditing.ts';

/** The longest line that can be edited, in characters. A longer line would block the page for many seconds. */
const longestEdited = 200_000;

/** The lines that are being edited. With a prop, opening one line would render all lines of a transcript again. */
export const OpenLinesContext = createContext<readonly EditedSegment[]>([]);

interface EditableLineProps {
  momentId: number;
  segment: EditableTranscriptSegment;
  canEdit: boolean;
  editing: RefObject<TranscriptEditing>;
}

/** Shows the text of a line. A click opens an editor in its place. */
export function EditableLine({
  momentId,
  segment: { segment_id, text },
  canEdit,
  editing,
}: EditableLineProps) {
  const { t } = useTranslation();
  const lines = useContext(OpenLinesContext);
  const edited = lines.find(({ segment }) => segment.segment_id === segment_id);
  const reading = useMemo(() => {
    const words = <DocumentText text={text} />;
    const className = 'vl-transcript-document__text';
    if (!canEdit || text.length > longestEdited) return <p className={className}>{words}</p>;
    return (
      <EditableRegion
        className={className}
        label={t('detail.editTranscript')}
        onEdit={(at) => editing.current.editLine(segment_id, at?.exactOffset)}
      >
        {words}
      </EditableRegion>
    );
  }, [segment_id, text, canEdit, t, editing]);
  if (!edited) return reading;
  return (
    <TranscriptSegmentEditor
      momentId={momentId}
      edited={edited}
      onClose={(result) => editing.current.close(result, segment_id)}
    />
  );
}
