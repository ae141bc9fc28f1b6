import { useTranslation } from '#texts/texts.ts';
import type { ArtifactPanelController } from './useArtifactPanel.ts';

export interface SourceEditorProps {
  panel: ArtifactPanelController;
  /** The text as it was saved. */
  source: string;
}

export function HtmlSourceEditor({ panel, source }: SourceEditorProps) {
  const { t } = useTranslation();
  const { draft, saving } = panel;
  return (
    <textarea
      className="min-h-0 flex-1 resize-none bg-transparent px-5 py-4 font-mono text-xs leading-5 outline-none"
      aria-label={t('assistant.artifacts.panel.sourceLabel')}
      spellCheck={false}
      readOnly={saving}
      value={draft.text ?? source}
      onChange={({ target }) => draft.changeText(target.value)}
    />
  );
}
