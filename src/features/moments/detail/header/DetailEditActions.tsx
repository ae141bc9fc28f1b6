/*
 * Turns the handlers it's given into menu entries for editing, batch editing and regenerating, and
 * leaves out an entry whose handler is missing.
 */
import { useTranslation } from '#texts/texts.ts';
import { FilePenLineIcon, FileTextIcon, WandSparklesIcon } from '#ui/icons/icons.ts';
import { MenuEntry } from './MenuEntry.tsx';
import type { DetailTab } from '../rules/content.ts';

interface DetailEditActionsProps {
  /**
   * Affects the label of the edit entry only. Which entries appear depends on the handlers alone,
   * so the caller has to choose them to suit the tab.
   */
  tab: DetailTab;
  onEdit?: () => void;
  onBatchEdit?: () => void;
  onRegenerate?: () => void;
}

/** The ways to change a summary or a transcript. Those that are not given are not offered. */
export function DetailEditActions({
  tab,
  onEdit,
  onBatchEdit,
  onRegenerate,
}: DetailEditActionsProps) {
  // With no handler, the fragment is empty and nothing is rendered.
  const { t } = useTranslation();
  return (
    <>
      {onEdit && (
        <MenuEntry icon={FilePenLineIcon} onClick={onEdit}>
          {t(tab === 'summary' ? 'ui2.summaryTemplateEditing.title' : 'detail.editTranscript')}
        </MenuEntry>
      )}
      {onBatchEdit && (
        <MenuEntry icon={FileTextIcon} onClick={onBatchEdit}>
          {t('detail.transcriptBatchEdit')}
        </MenuEntry>
      )}
      {onRegenerate && (
        <MenuEntry icon={WandSparklesIcon} onClick={onRegenerate}>
          {t('detail.regenerateSummary')}
        </MenuEntry>
      )}
    </>
  );
}
