import { lazyPart } from '#ui/page/lazyPart.tsx';
import { LoadFailedView } from '#ui/status/LoadFailedView.tsx';
import type { SummaryTemplateEditorProps } from './SummaryTemplateEditor.tsx';

/** Loads and shows the form of a section. Until the form has loaded, the section is shown without editing. */
export const SectionForm = lazyPart<SummaryTemplateEditorProps>(
  'summary-template-editor',
  async () => (await import('./SummaryTemplateEditor.tsx')).SummaryTemplateEditor,
  ({ readView, failure, onRetry }) => (
    <>
      {failure !== undefined && (
        <LoadFailedView variant="inline" className="mb-2" cause={failure} onRetry={onRetry} />
      )}
      {readView}
    </>
  ),
);
