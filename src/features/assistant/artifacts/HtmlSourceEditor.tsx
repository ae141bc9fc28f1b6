/*
 * Edits the plain source of a file in a textarea whose changes go to the draft, not to local
 * state.
 */
import { useState } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import type { ArtifactPanelController } from './useArtifactPanel.ts';

export interface SourceEditorProps {
  panel: ArtifactPanelController;
  /** The initial text. Later values are ignored, because the user is already editing. */
  source: string;
}

export function HtmlSourceEditor({ panel, source }: SourceEditorProps) {
  const { t } = useTranslation();
  const { draft, saving } = panel;
  // Used until the draft has text of its own. A cleared text stays empty, since ?? replaces only
  // null and undefined.
  const [initial] = useState(source);
  return (
    <textarea
      className="min-h-0 flex-1 resize-none bg-transparent px-5 py-4 font-mono text-xs leading-5 outline-none"
      aria-label={t('assistant.artifacts.panel.sourceLabel')}
      spellCheck={false}
      readOnly={saving}
      value={draft.readText?.() ?? initial}
      onChange={({ target: { value } }) => draft.changeText(() => value)}
    />
  );
}
