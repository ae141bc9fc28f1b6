/*
 * Places an open file on the page: it picks one of four frames, adds a resize handle where the
 * panel sits beside the chat, and stacks header, notices, body and, while editing, the save bar.
 * The panel controller holds the file and the draft, and the parent supplies the layout with the
 * width. Only the expanded state is kept here, and it takes precedence over the layout. The
 * compare object comes from one hook call and is shared by header and notices, so both reflect the
 * same running comparison.
 */
import { type ReactNode, useState } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { Button, type ButtonProps } from '#ui/base/Button.tsx';
import { cn } from '#ui/base/cn.ts';
import { Notice } from '#ui/base/Notice.tsx';
import { useCloseByEscape } from '#ui/environment/useCloseByEscape.ts';
import { ResizeHandle } from '#ui/geometry/ResizeHandle.tsx';
import { ArtifactBody } from './ArtifactBody.tsx';
import { artifactKind } from './artifactKind.ts';
import { ArtifactPanelHeader } from './ArtifactPanelHeader.tsx';
import { panelWidthBounds } from './panelWidth.ts';
import { type ArtifactCompare, useArtifactCompare } from './useArtifactCompare.ts';
import type { ArtifactPanelController } from './useArtifactPanel.ts';

function ArtifactEditActions({ panel }: { panel: ArtifactPanelController }) {
  const { t } = useTranslation();
  const { saving, draft } = panel;
  const kind = artifactKind(panel.artifact!);
  // Picks the key of the hint: html and md use saveHintText, while docx, for example, uses
  // saveHint. Both get the translated name of the kind.
  const isTextFile = kind === 'html' || kind === 'md';
  const hint = isTextFile ? 'saveHintText' : 'saveHint';
  return (
    <footer className="flex flex-wrap items-center justify-end gap-2 border-t border-line px-4 py-3">
      <p className="min-w-0 grow basis-[10rem] text-xs text-muted">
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

interface ArtifactNoticesProps {
  panel: ArtifactPanelController;
  compare: ArtifactCompare;
}

/**
 * Defaults for the buttons in a notice, which a caller can override because the props come last.
 */
const Action = (props: ButtonProps) => <Button variant="outline" size="sm" {...props} />;

/** Shows a notice after a conflict, or above an earlier version. */
function ArtifactNotices({ panel, compare }: ArtifactNoticesProps) {
  const { t } = useTranslation();
  const { conflict, viewedRevision: revision, restoring } = panel;
  if (conflict)
    return (
      <PanelNotice tone="warn" text={t('assistant.artifacts.panel.conflict')}>
        <Action onClick={panel.loadNewest}>{t('assistant.artifacts.panel.loadLatest')}</Action>
      </PanelNotice>
    );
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
  return null;
}

interface PanelNoticeProps {
  tone?: 'neutral' | 'warn';
  text: string;
  /** The buttons below the text, for example "Restore". */
  children: ReactNode;
}

const PanelNotice = ({ tone, text, children }: PanelNoticeProps) => (
  <Notice tone={tone} className="mx-4 mt-3 flex-wrap">
    <output className="block">{text}</output>
    <div className="mt-2 flex flex-wrap gap-2">{children}</div>
  </Notice>
);

export interface ArtifactPanelLayout {
  /** Set when the panel is beside the chat. */
  split: boolean;
  /** Set when the chat is in the assistant's panel. The file then covers the chat, but not the page. */
  compact: boolean;
  /** Set when the panel is in the review pane. */
  embedded?: boolean;
  /**
   * Applied only in the split frame. The panel keeps no copy, so resize has to lead to a new value
   * here before the panel changes its width.
   */
  width: number;
  /**
   * Upper limit for the handle. The lower one comes from panelWidthBounds.
   */
  max: number;
  resize: (width: number) => void;
  resetWidth: () => void;
}

interface ArtifactSidePanelProps {
  panel: ArtifactPanelController;
  layout: ArtifactPanelLayout;
}

/**
 * The screen frame covers the whole viewport and therefore pads the safe areas at the top and
 * bottom. The inset frame covers only its positioned ancestor.
 */
const frameClasses = {
  screen:
    'fixed inset-0 z-50 pt-[var(--vl-native-safe-top,env(safe-area-inset-top))] pb-[env(safe-area-inset-bottom)]',
  embedded: 'h-full',
  split: 'relative shrink-0 border-l border-line',
  inset: 'absolute inset-0 z-10',
};

/** Shows a file of the assistant. The user can read, edit, compare and download the file. */
export const ArtifactSidePanel = (props: ArtifactSidePanelProps) =>
  props.panel.artifact ? <OpenPanel {...props} /> : null;

/**
 * Mounted only while a file is open, so the non-null assertions on panel.artifact hold in this
 * tree, and closing the file also drops the expanded state.
 */
function OpenPanel({ panel, layout }: ArtifactSidePanelProps) {
  const { t } = useTranslation();
  const [expanded, setExpanded] = useState(false);
  const compare = useArtifactCompare(panel);
  const { split, compact, embedded = false, width, max, resize, resetWidth } = layout;
  // The order matters: an expanded panel fills the screen although split is still set, and
  // embedded goes before split. With neither split nor compact, the panel takes the screen even
  // without being expanded.
  const frame = (() => {
    if (expanded) return 'screen';
    if (embedded) return 'embedded';
    if (split) return 'split';
    return compact ? 'inset' : 'screen';
  })();
  // Escape works in steps: it first leaves the expanded view, and the next press closes the file.
  useCloseByEscape(true, () => (expanded ? setExpanded(false) : panel.close()));

  // The width stays undefined outside the split frame, where the classes decide the size.
  // Expanding isn't offered to a panel that is embedded or that fills the screen by its layout.
  return (
    <section
      aria-label={t('assistant.artifacts.panel.label')}
      className={cn('flex min-w-0 flex-col bg-panel text-sm', frameClasses[frame])}
      style={{ width: frame === 'split' ? width : undefined }}
    >
      {frame === 'split' && (
        <ResizeHandle
          edge="start"
          width={width}
          min={panelWidthBounds.min}
          max={max}
          label={t('assistant.artifacts.panel.resize')}
          onResize={resize}
          onReset={resetWidth}
        />
      )}
      <ArtifactPanelHeader
        panel={panel}
        compare={compare}
        embedded={embedded}
        expanded={expanded}
        onExpand={(split || compact) && !embedded ? setExpanded : undefined}
        onAsked={() => {
          // The composer now contains the question, so close the panel if it covers the composer.
          if (frame !== 'split' && frame !== 'embedded') panel.close();
        }}
      />
      <ArtifactNotices panel={panel} compare={compare} />
      <ArtifactBody panel={panel} />
      {panel.draft.isEditing && <ArtifactEditActions panel={panel} />}
    </section>
  );
}
