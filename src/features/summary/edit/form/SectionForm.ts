import { lazyPart } from '#ui/page/lazyPart.tsx';
import type { SummaryTemplateEditorProps } from './SummaryTemplateEditor.tsx';

/** The form of a section. Until it has come, the section can be read. */
export const SectionForm = lazyPart<SummaryTemplateEditorProps>(
  'summary-template-editor',
  async () => (await import('./SummaryTemplateEditor.tsx')).SummaryTemplateEditor,
  ({ readView }) => readView,
);
