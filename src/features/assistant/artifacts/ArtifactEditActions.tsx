/*
 * Renders the footer of the editor, with a hint about saving and the buttons to cancel or save.
 * The panel controller holds the draft and does the work.
 */
import { Button } from '#ui/base/Button.tsx';
import { useTranslation } from '#texts/texts.ts';
import { artifactKind } from './artifactKind.ts';
import type { ArtifactPanelController } from './useArtifactPanel.ts';

/**
 * Must be rendered only while the panel has an artifact, as the code relies on it without a check.
 */
export function ArtifactEditActions({ panel }: { panel: ArtifactPanelController }) {
  const { t } = useTranslation();
  const { saving, draft } = panel;
  const kind = artifactKind(panel.artifact!);
  // For these two kinds, the edited text is the file itself, so they get a different hint from the
  // others.
  const isItsText = kind === 'html' || kind === 'md';
  const hint = isItsText ? 'saveHintText' : 'saveHint';
  return (
    <footer className="flex flex-wrap items-center justify-end gap-2 border-t border-line px-4 py-3">
      <p className="min-w-0 grow basis-40 text-xs text-muted">
        {t(`assistant.artifacts.panel.${hint}`, { kind: t(`assistant.artifacts.kind.${kind}`) })}
      </p>
      <Button variant="secondary" size="sm" disabled={saving} onClick={panel.cancelEdit}>
        {t('assistant.artifacts.panel.cancel')}
      </Button>
      <Button
        size="sm"
        disabled={!draft.changed}
        loading={saving}
        onClick={() => void panel.save()}
      >
        {t('assistant.artifacts.panel.save')}
      </Button>
    </footer>
  );
}
