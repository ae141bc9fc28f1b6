import type { ReactNode } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import type { SummarySection } from '#models/summary/records.ts';
import { MarkdownView } from '#ui/markdown/MarkdownView.tsx';
import { EditableRegion } from '#ui/markdownEditor/EditableRegion.tsx';
import { lazyPart } from '#ui/page/lazyPart.tsx';
import { sectionTitleText } from '../card/sectionTitleText.ts';
import { FullContentBody } from '../sections/FullContentBody.tsx';
import type { SummaryEditing } from './editingContext.ts';
import type { SummaryInlineEditorProps } from './SummaryInlineEditor.tsx';

interface WithReading {
  /** Shown until the editor has loaded. Can be clicked again, because a double click opens the editor twice. */
  reading: ReactNode;
}

const InlineEditor = lazyPart<SummaryInlineEditorProps & WithReading>(
  'summary-inline-editor',
  async () => (await import('./SummaryInlineEditor.tsx')).SummaryInlineEditor,
  ({ reading }) => reading,
);

interface EditableMarkdownProps {
  editing: SummaryEditing;
  section: SummarySection<'full_content'>;
}

/** Key of the only text in the section. */
const key = JSON.stringify([0]);

/** Shows the main text of a summary. A click opens an editor in its place, with the caret where the user clicked. */
export function EditableMarkdown({ editing, section }: EditableMarkdownProps) {
  const { t } = useTranslation();
  const { document, language, texts, select } = editing;
  const selection = texts.find(({ sectionId }) => sectionId === section.id);
  const reading = (
    <EditableRegion
      onEdit={(at) => select({ sectionId: section.id, key, at, isLoading: InlineEditor.isMissing })}
      onIntent={() => void InlineEditor.preload()}
    >
      {section.speaker_text?.content ? (
        <FullContentBody section={section} />
      ) : (
        <MarkdownView markdown={section.content} label={sectionTitleText(section, t)} />
      )}
    </EditableRegion>
  );
  if (!selection) return reading;
  return (
    <InlineEditor
      key={[document.document_id, language].join('\n')}
      editing={editing}
      section={section}
      at={selection.at}
      reading={reading}
    />
  );
}
