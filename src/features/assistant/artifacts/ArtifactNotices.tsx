/*
 * Renders at most one notice for the open file, chosen from the state in the panel controller. The
 * order of the checks sets the priority: a save conflict hides the notice about an earlier
 * version, which in turn hides the offer of text that was set aside. No state is held here. The
 * buttons call the controller or the compare object, and the notice changes once these bring new
 * values.
 */
import type { ReactNode } from 'react';
import { Button, type ButtonProps } from '#ui/base/Button.tsx';
import { Notice } from '#ui/base/Notice.tsx';
import { useTranslation } from '#texts/texts.ts';
import type { ArtifactCompare } from './useArtifactCompare.ts';
import type { ArtifactPanelController } from './useArtifactPanel.ts';

interface ArtifactNoticesProps {
  panel: ArtifactPanelController;
  compare: ArtifactCompare;
}

/**
 * The props are spread last, so a caller can override the outline look and the small size.
 */
const Action = (props: ButtonProps) => <Button variant="outline" size="sm" {...props} />;

/** Says what stands between the user and the newest text. */
export function ArtifactNotices({ panel, compare }: ArtifactNoticesProps) {
  const { t } = useTranslation();
  const { conflict, draft, viewedRevision: revision, restoring } = panel;
  if (conflict)
    return (
      <PanelNotice tone="warn" text={t('assistant.artifacts.panel.conflict')}>
        <Action onClick={panel.loadNewest}>{t('assistant.artifacts.panel.loadLatest')}</Action>
      </PanelNotice>
    );
  // Undefined means that the current version is shown. The way back is to view the revision number
  // of the artifact itself.
  if (revision !== undefined)
    return (
      <PanelNotice text={t('assistant.artifacts.panel.viewing', { revision })}>
        <Action onClick={() => panel.viewVersion(panel.artifact!.revision)}>
          {t('assistant.artifacts.panel.backToCurrent')}
        </Action>
        {compare && (
          <Action disabled={compare.comparing} onClick={() => void compare.compare(revision)}>
            {t('ui2.threadView.versions.compareCurrent')}
          </Action>
        )}
        <Action loading={restoring} onClick={() => void panel.restoreVersion(revision)}>
          {t('assistant.artifacts.panel.restore')}
        </Action>
      </PanelNotice>
    );
  if (draft.setAside === undefined || draft.editing) return null;
  return (
    <PanelNotice tone="accent" text={t('assistant.artifacts.panel.setAside')}>
      <Action onClick={draft.takeUp}>{t('assistant.artifacts.panel.takeUp')}</Action>
    </PanelNotice>
  );
}

interface PanelNoticeProps {
  tone?: 'neutral' | 'accent' | 'warn';
  text: string;
  /** What can be done about it. */
  children: ReactNode;
}

/**
 * The output element has the status role, so screen readers can announce the text.
 */
const PanelNotice = ({ tone, text, children }: PanelNoticeProps) => (
  <Notice tone={tone} className="mx-4 mt-3 flex-wrap">
    <output className="block">{text}</output>
    <div className="mt-2 flex flex-wrap gap-2">{children}</div>
  </Notice>
);
