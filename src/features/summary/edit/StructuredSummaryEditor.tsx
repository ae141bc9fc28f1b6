import { type ReactNode, useRef, useState } from 'react';
import type { SummarySection } from '#models/summary/records.ts';
import { inlineEditorDismissHandlers } from '#ui/markdownEditor/inlineEditorDismissHandlers.ts';
import { EditStatus } from '#ui/saving/EditStatus.tsx';
import { useAutosaveGuard } from '#ui/saving/useAutosave.ts';
import { useCloseAfterSave } from '#ui/saving/useCloseAfterSave.ts';
import { type RenderEditableText, SummaryFieldEditContext } from '../card/contexts.ts';
import { EditableText } from './EditableText.tsx';
import type { EditSelection, SummaryEditing } from './editingContext.ts';
import { refusalOf, textEditKey } from './textEdits.ts';
import { createTextSession, type ProjectTemplate } from './textSession.ts';
import { useFrozen } from './useFrozen.ts';

interface StructuredSummaryEditorProps {
  editing: SummaryEditing;
  section: SummarySection;
  project: ProjectTemplate;
  /** The section as the user reads it. Its editable texts are rendered through `SummaryFieldEditContext`. */
  children: ReactNode;
}

/**
 * Returns the edited texts of a section. Starts again when the section changes, except while one of its texts is being
 * edited. A React `key` would do the same, but lose the focus.
 */
function useTextSession({
  editing,
  section,
  project,
  active,
}: Omit<StructuredSummaryEditorProps, 'children'> & { active: boolean }) {
  const create = () => ({
    section,
    session: createTextSession({ ...editing, section, project }),
  });
  const [current, replace] = useState(create);
  if (active || current.section === section) return current.session;
  const next = create();
  replace(next);
  return next.session;
}

/** Shows a section whose texts can be edited in place, one at a time. */
export function StructuredSummaryEditor({
  editing,
  section,
  project,
  children,
}: StructuredSummaryEditorProps) {
  const selection = editing.texts.find(({ sectionId }) => sectionId === section.id);
  const active = selection !== undefined;
  const session = useTextSession({ editing, section, project, active });
  const autosave = useAutosaveGuard(session.autosave);
  // While a text is edited, keep the section as it is. New content would move the text under the caret.
  const content = useFrozen(selection?.sectionId, children);
  const root = useRef<HTMLDivElement>(null);
  const { finish, stay, retry, loadLatest } = useCloseAfterSave({
    documentId: editing.document.document_id,
    root,
    autosave,
    active,
    onClose({ reload, saved }) {
      editing.close(section.id, reload || saved);
      // The user has chosen to load the changes of others, so discard the edits.
      if (reload) session.edits.setState({}, true);
    },
    focusText() {
      const edits = Object.entries(session.edits.getState());
      const [refused] = edits.find(([, edit]) => refusalOf(edit)) ?? [];
      if (refused && refused !== selection?.key) select({ key: refused });
      else root.current?.querySelector<HTMLElement>('[contenteditable="true"]')?.focus();
      root.current?.querySelector('output:not(:empty)')?.scrollIntoView({ block: 'center' });
    },
  });

  const select = (text: Omit<EditSelection, 'sectionId'>) =>
    editing.select({ sectionId: section.id, ...text });
  const renderText: RenderEditableText = (descriptor, reading) => (
    <EditableText
      descriptor={descriptor}
      session={session}
      selected={selection?.key === textEditKey(descriptor.path) ? selection : undefined}
      onSelect={autosave.status === 'conflict' ? undefined : select}
      onFinish={() => void finish()}
    >
      {reading}
    </EditableText>
  );

  // Hide these messages after the editor has closed.
  const isOver = !active && ['saved', 'forbidden'].includes(autosave.status);
  const status = isOver ? 'idle' : autosave.status;
  return (
    <div ref={root} {...inlineEditorDismissHandlers({ finish, stay })}>
      <SummaryFieldEditContext value={renderText}>{content}</SummaryFieldEditContext>
      <EditStatus status={status} onRetry={retry} onLoadLatest={loadLatest} />
    </div>
  );
}
