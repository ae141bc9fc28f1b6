import { useDeferredValue, useId } from 'react';
import { ConferenceDocumentView } from '#features/conference/detail/ConferenceDocumentView.tsx';
import { useTranslation } from '#i18n/texts.ts';
import { EmptyState } from '#ui/common/EmptyState.tsx';
import { EyeIcon, FileTextIcon } from '#ui/icons/icons.ts';
import { usePreviewScroll } from './usePreviewScroll.ts';

interface DescriptionPreviewProps {
  description: string;
  /** The key of each guest whom the preview shows. A guest without a name isn't shown. */
  shownKeys: string[];
  /** The key of the guest who is being edited. The preview scrolls to this guest. */
  openKey?: string;
}

/** Shows a description as the audience will see it. */
export function DescriptionPreview({ description, shownKeys, openKey }: DescriptionPreviewProps) {
  const { t } = useTranslation();
  const titleId = useId();
  const preview = usePreviewScroll(shownKeys, openKey);
  // Render the preview later, so that typing isn't delayed.
  const previewed = useDeferredValue(description);
  return (
    <section aria-labelledby={titleId}>
      <div className="vl-description__title">
        <EyeIcon size={14} />
        <h3 id={titleId}>{t('conference.editor.preview')}</h3>
      </div>
      <div ref={preview} className="vl-description__preview">
        {previewed.trim() ? (
          <ConferenceDocumentView markdown={previewed} />
        ) : (
          <EmptyState compact icon={FileTextIcon} title={t('conference.editor.empty')} />
        )}
      </div>
    </section>
  );
}
