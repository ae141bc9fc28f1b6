import { type ReactNode, useState } from 'react';
import { type RenderEditableText, SummaryFieldEditContext } from '../card/contexts.ts';
import type { CaretTarget } from '#ui/markdownEditor/caretTarget.ts';
import { inlineEditorDismissHandlers } from '#ui/markdownEditor/inlineEditorDismissHandlers.ts';
import type { SummarySection } from '#models/summary/records.ts';
import { EditableText } from './EditableText.tsx';
import type { SummaryEditing } from './editingContext.ts';
import { EditStatus } from '#ui/saving/EditStatus.tsx';
import type { ProjectTemplate } from './templateSaver.ts';
import { textEditKey } from './textEdits.ts';
import { createTextSession } from './textSession.ts';
import { useAutosaveGuard } from '#ui/saving/useAutosave.ts';
import { useCloseAfterSave } from '#ui/saving/useCloseAfterSave.ts';
import { useFrozen } from './useFrozen.ts';

interface StructuredSummaryEditorProps {
  editing: SummaryEditing;
  section: SummarySection;
  /** Puts the edited texts into the section. */
  project: ProjectTemplate;
  /** The section to read, with marks around the texts that can be edited. */
  children: ReactNode;
}

/** Each document, language and revision begins anew. What is drawn stays, so that the focus does too. */
function useTextSession({
  editing,
  section,
  project,
}: Omit<StructuredSummaryEditorProps, 'children'>) {
  const { document, language, revision, save, onNewer } = editing;
  const identity = [document.document_id, language, section.id, revision].join('\n');
  const create = () => ({
    identity,
    session: createTextSession({ document, section, language, project, save, onNewer }),
  });
  const [current, replace] = useState(create);
  if (current.identity === identity) return current.session;
  const next = create();
  replace(next);
  return next.session;
}

/** A section whose texts can be edited one by one where they stand. */
export function StructuredSummaryEditor({
  editing,
  section,
  project,
  children,
}: StructuredSummaryEditorProps) {
  const session = useTextSession({ editing, section, project });
  const autosave = useAutosaveGuard(session.autosave);
  const selection = editing.selection?.sectionId === section.id ? editing.selection : undefined;
  const active = selection !== undefined;
  // A document that is read anew must not move the text under the caret.
  const content = useFrozen(selection?.sectionId, children);
  const { finishing, finish, isClosed, loadLatest } = useCloseAfterSave({
    turn: editing.document.document_id,
    autosave,
    active,
    async onClose({ reload, saved }) {
      await editing.close(reload || saved);
      // The edits give way to what others have written.
      if (reload) session.edits.setState({}, true);
    },
  });

  const canSelect = !finishing && autosave.status !== 'conflict';
  const select = (key: string, at?: CaretTarget) =>
    void editing.select({ sectionId: section.id, key, at });
  const renderText: RenderEditableText = (descriptor, reading) => (
    <EditableText
      descriptor={descriptor}
      session={session}
      selected={selection?.key === textEditKey(descriptor.path) ? selection : undefined}
      onSelect={canSelect ? select : undefined}
      onFinish={() => void finish()}
      isClosed={isClosed}
    >
      {reading}
    </EditableText>
  );

  // Outside the editor, it is no news that a text was saved, or could not be.
  const isOver = !active && ['saved', 'forbidden'].includes(autosave.status);
  const status = isOver ? 'idle' : autosave.status;
  return (
    <div {...inlineEditorDismissHandlers(() => void finish())}>
      <SummaryFieldEditContext value={renderText}>{content}</SummaryFieldEditContext>
      <EditStatus status={status} onRetry={() => void autosave.flush()} onLoadLatest={loadLatest} />
    </div>
  );
}
