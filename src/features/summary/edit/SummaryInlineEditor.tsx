/*
 * Connects the autosaving Markdown editor to the main text of one section. The saver is built from
 * the shared editing state plus this section, and closing the editor reports back to the same
 * state, which needs to know whether the document has to be loaded again.
 */
import { useTranslation } from '#i18n/texts.ts';
import type { SummarySection } from '#models/summary/records.ts';
import { AutosavedMarkdownEditor } from '#ui/markdownEditor/AutosavedMarkdownEditor.tsx';
import type { CaretTarget } from '#ui/markdownEditor/caretTarget.ts';
import type { SummaryEditing } from './editingContext.ts';
import { createMainTextSaver } from './templateSaver.ts';

export interface SummaryInlineEditorProps {
  editing: SummaryEditing;
  section: SummarySection<'full_content'>;
  at?: CaretTarget;
}

/** Edits the main text of a summary in place. */
export function SummaryInlineEditor({ editing, section, at }: SummaryInlineEditorProps) {
  const { t } = useTranslation();
  return (
    <AutosavedMarkdownEditor
      markdown={section.content}
      label={t('detail.editSummary')}
      at={at}
      documentId={editing.document.document_id}
      createSaver={() => createMainTextSaver({ ...editing, section })}
      onClose={({ reload, saved }) => editing.close(section.id, reload || saved)}
    />
  );
}
