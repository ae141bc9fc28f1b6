import { type ReactNode, useRef, useState } from 'react';
import { type RenderEditableText, SummaryFieldEditContext } from '../card/contexts.ts';
import type { CaretTarget } from '#ui/markdownEditor/caretTarget.ts';
import { inlineEditorDismissHandlers } from '#ui/markdownEditor/inlineEditorDismissHandlers.ts';
import type { SummarySection } from '#models/summary/records.ts';
import { EditableText } from './EditableText.tsx';
import type { SummaryEditing } from './editingContext.ts';
import { EditStatus } from '#ui/saving/EditStatus.tsx';
import { refusalOf, textEditKey } from './textEdits.ts';
import { createTextSession, type ProjectTemplate } from './textSession.ts';
import { useAutosaveGuard } from '#ui/saving/useAutosave.ts';
import { useCloseAfterSave } from '#ui/saving/useCloseAfterSave.ts';
import { useFrozen } from './useFrozen.ts';

interface StructuredSummaryEditorProps {
  editing: SummaryEditing;
  section: SummarySection;
  project: ProjectTemplate;
  /** The section as the user reads it. Its editable texts are rendered through `SummaryFieldEditContext`. */
  children: ReactNode;
}

/**
 * Returns the edited texts of a section, and starts again for another document, language or revision. A React `key`
 * would do the same, but lose the focus.
 */
function useTextSession({
  editing,
  section,
  project,
}: Omit<StructuredSummaryEditorProps, 'children'>) {
  const { document, language, revision } = editing;
  const identity = [document.document_id, language, section.id, revision].join('\n');
  const create = () => ({
    identity,
    session: createTextSession({ ...editing, section, project }),
  });
  const [current, replace] = useState(create);
  if (current.identity === identity) return current.session;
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
  const session = useTextSession({ editing, section, project });
  const autosave = useAutosaveGuard(session.autosave);
  const selection = editing.selection?.sectionId === section.id ? editing.selection : undefined;
  const active = selection !== undefined;
  // While a text is edited, keep the section as it is. New content would move the text under the caret.
  const content = useFrozen(selection?.sectionId, children);
  const root = useRef<HTMLDivElement>(null);
  const { finishing, finish, isClosed, loadLatest } = useCloseAfterSave({
    documentId: editing.document.document_id,
    autosave,
    active,
    async onClose({ reload, saved }) {
      await editing.close(reload || saved);
      // The user has chosen to load the changes of others, so discard the edits.
      if (reload) session.edits.setState({}, true);
    },
    focusText() {
      const edits = Object.entries(session.edits.getState());
      const [refused] = edits.find(([, edit]) => refusalOf(edit)) ?? [];
      if (refused && refused !== selection?.key) select(refused);
      else root.current?.querySelector<HTMLElement>('[contenteditable="true"]')?.focus();
      root.current?.querySelector('output:not(:empty)')?.scrollIntoView({ block: 'center' });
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

  // Hide these messages after the editor has closed.
  const isOver = !active && ['saved', 'forbidden'].includes(autosave.status);
  const status = isOver ? 'idle' : autosave.status;
  return (
    <div ref={root} {...inlineEditorDismissHandlers(() => void finish())}>
      <SummaryFieldEditContext value={renderText}>{content}</SummaryFieldEditContext>
      <EditStatus status={status} onRetry={() => void autosave.flush()} onLoadLatest={loadLatest} />
    </div>
  );
}
