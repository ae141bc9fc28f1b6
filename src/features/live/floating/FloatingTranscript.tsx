/*
 * Arranges the floating window in one of two forms: a single line with only the recording bar, or
 * the bar above the panes. The compact form is local state, while the frame, the content and the
 * chosen pane come from the parent. The buttons for size and closing send requests to the main
 * window, which is also where the recording itself is controlled.
 */
import { useEffect, useState } from 'react';
import type { TranscriptFrame } from '#hosts/desktop/transcriptFrame.ts';
import { useTranslation } from '#i18n/texts.ts';
import { IconButton } from '#ui/base/IconButton.tsx';
import { useMediaQuery } from '#ui/environment/mediaQuery.ts';
import { Maximize2Icon, Minimize2Icon, XIcon } from '#ui/icons/icons.ts';
import type { LiveTab } from '../panes/liveTab.ts';
import { FloatingBar } from './FloatingBar.tsx';
import { FloatingPanes } from './FloatingPanes.tsx';
import type { FrameContent } from './frameContent.ts';
import { askMainWindow } from './useTranscriptFrames.ts';

interface FloatingTranscriptProps {
  frame?: TranscriptFrame;
  content: FrameContent;
  /**
   * Held by the parent, so the chosen pane survives while the compact form removes the panes.
   */
  mode: LiveTab;
  onModeChange: (mode: LiveTab) => void;
}

/**
 * Shows the running recording in a small window above other applications. The user can reduce the window to a single
 * line.
 */
export function FloatingTranscript({
  frame,
  content,
  mode,
  onModeChange,
}: FloatingTranscriptProps) {
  const { t } = useTranslation();
  const [isCompact, setCompact] = useState(false);
  // 42.5rem is 680 px at a font size of 16 px. A window 500 px wide therefore gets tabs and one of
  // 900 px gets columns.
  const hasColumns = useMediaQuery('(min-width: 42.5rem)');
  const title = t('ui2.live.floating.title');
  useEffect(() => {
    document.title = title;
  }, [title]);

  // Both steps are needed: the state changes what is drawn here, and the message asks the main
  // window to fit the window to it. The layout changes at once, without waiting for an answer.
  function resize(compact: boolean): void {
    setCompact(compact);
    askMainWindow(compact ? 'collapse' : 'expand');
  }

  // This early return must stay below the hooks, because React needs them to run in the same order
  // on each render.
  if (isCompact) {
    return (
      <main
        aria-label={t('ui2.live.floating.compact')}
        className="grid h-dvh content-center overflow-hidden bg-panel px-3"
      >
        <FloatingBar frame={frame} compact>
          <IconButton aria-label={t('ui2.live.floating.expand')} onClick={() => resize(false)}>
            <Maximize2Icon size={16} />
          </IconButton>
        </FloatingBar>
      </main>
    );
  }
  // A narrow window also gives the bar its compact controls, although this is not the single-line
  // form.
  return (
    <main
      aria-label={t('ui2.live.floating.window')}
      data-layout={hasColumns ? 'columns' : 'tabs'}
      className="flex h-dvh flex-col gap-3 bg-bg p-3"
    >
      <FloatingBar frame={frame} title={title} compact={!hasColumns}>
        <IconButton aria-label={t('ui2.live.floating.collapse')} onClick={() => resize(true)}>
          <Minimize2Icon size={16} />
        </IconButton>
        <IconButton
          aria-label={t('ui2.live.floating.dismiss')}
          onClick={() => askMainWindow('dismiss')}
        >
          <XIcon size={18} />
        </IconButton>
      </FloatingBar>
      <FloatingPanes
        frame={frame}
        content={content}
        hasColumns={hasColumns}
        mode={mode}
        onModeChange={onModeChange}
      />
    </main>
  );
}
