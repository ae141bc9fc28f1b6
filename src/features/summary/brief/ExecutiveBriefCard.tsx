/*
 * Shows a foldable section with the picture of a summary, and buttons to export it and to load it
 * again. `useBrief` supplies the picture and its state, and `useRoom` turns the loading time into
 * a layout state that decides how much space the section takes. The content is then a placeholder,
 * an error, the picture or a short message. `ExecutiveBriefImage` reports back whether the browser
 * could decode the picture, and a broken one is treated like a failed load.
 */
import { type ReactNode, useEffect, useId, useState } from 'react';
import { useIsMiniProgram } from '#hosts/miniProgram.ts';
import { useTranslation } from '#i18n/texts.ts';
import type { ExecutiveBrief } from '#models/summary/executiveBrief.ts';
import { cn } from '#ui/base/cn.ts';
import { IconButton } from '#ui/base/IconButton.tsx';
import { useOneAtATime } from '#ui/base/useOneAtATime.ts';
import { CopyIcon, DownloadIcon, ImageIcon, RefreshCwIcon } from '#ui/icons/icons.ts';
import { LoadFailedView } from '#ui/status/LoadFailedView.tsx';
import { useToast } from '#ui/toast/useToast.ts';
import { SummarySectionHeader } from '../card/SummarySectionHeader.tsx';
import { SummarySkeleton } from '../SummarySkeleton.tsx';
import { copyBrief, openBriefInMiniProgram, saveBrief, savesPictures } from './briefPicture.ts';
import { ExecutiveBriefImage } from './ExecutiveBriefImage.tsx';
import { type BriefSource, useBrief } from './useBrief.ts';
import './executiveBrief.css';

/** Saves the picture on phones, and copies it to the clipboard elsewhere. */
function PictureButton({ brief }: { brief?: ExecutiveBrief }) {
  const { t } = useTranslation();
  const show = useToast();
  const inMiniProgram = useIsMiniProgram();
  const [busy, run] = useOneAtATime();
  // Decides the icon and the label. What a click does depends on `inMiniProgram` first.
  const saves = savesPictures();

  // Catches every failure itself and turns it into a message, so `run` gets a promise that doesn't
  // reject for a failed export. Only copying confirms its success here.
  async function saveOrCopy(picture: ExecutiveBrief) {
    try {
      if (inMiniProgram) await openBriefInMiniProgram(picture);
      else if (saves) await saveBrief(picture);
      else {
        await copyBrief(picture);
        show(t('common.copied'), 'success');
      }
    } catch {
      show(t(inMiniProgram || saves ? 'detail.exportFailed' : 'common.copyFailed'), 'error');
    }
  }
  return (
    <IconButton
      className="vl-reach"
      aria-label={t(saves ? 'common.downloadImage' : 'common.copy')}
      aria-busy={busy}
      disabled={!brief || busy}
      onClick={() => brief && run(() => saveOrCopy(brief))}
    >
      {saves ? <DownloadIcon size={14} /> : <CopyIcon size={14} />}
    </IconButton>
  );
}

/** How long the text below stays hidden while the picture loads. */
const patienceMs = 500;

/**
 * Returns the state of the space for the picture. `awaited`: the text below is hidden. `kept`: loading takes long, so
 * the space has a fixed height. `open`: the space fits its content.
 */
function useRoom(loading: boolean): 'awaited' | 'kept' | 'open' {
  // Leaves `awaited` once, for `open` or `kept`, and then stays there. Loading again later
  // therefore doesn't hide the text below a second time.
  const [room, setRoom] = useState<'awaited' | 'kept' | 'open'>('awaited');
  // Set while rendering, not in an effect, so React renders again before the browser paints and
  // the text below doesn't stay hidden for an extra frame. If nothing has to be loaded, this
  // already happens in the first render.
  if (room === 'awaited' && !loading) setRoom('open');
  // If loading ends after 300 ms, the room becomes `open` and the cleanup cancels the timer. If it
  // is still running after 500 ms, the room becomes `kept`.
  useEffect(() => {
    if (room !== 'awaited') return undefined;
    const timer = setTimeout(() => setRoom('kept'), patienceMs);
    return () => clearTimeout(timer);
  }, [room]);
  return room;
}

/** Shows the executive brief, a summary in a single picture, above the other sections. */
export function ExecutiveBriefCard(source: BriefSource) {
  const { t } = useTranslation();
  const contentId = useId();
  // Folding removes the content from the page, but the loaded picture stays in this component, so
  // unfolding needs no new request.
  const [open, setOpen] = useState(true);
  const { brief, failed, cause, loading, reload, showPicture, breakPicture } = useBrief(source);
  const room = useRoom(loading);
  // A summary without a picture doesn't show this card. Only a shared page says that there is no picture.
  if (source.shareToken === undefined && !loading && !failed && !brief) return null;

  // A message that follows a long wait keeps the height of the placeholder, so the sections below
  // don't jump up. After a short wait it takes only the height it needs.
  const inRoom = (message: ReactNode) => (
    <div className={cn({ 'vl-executive-brief-place justify-items-center': room === 'kept' })}>
      {message}
    </div>
  );

  const content = () => {
    // The order of these checks matters. Loading comes first, so that a retry shows the
    // placeholder. A failure comes before the picture, because `brief` is still set when the
    // browser couldn't decode it.
    if (loading)
      return (
        <output aria-label={t('common.loading')} className="vl-executive-brief-place">
          <SummarySkeleton />
        </output>
      );
    if (failed) return inRoom(<LoadFailedView variant="inline" cause={cause} onRetry={reload} />);
    if (brief)
      return <ExecutiveBriefImage brief={brief} onReady={showPicture} onError={breakPicture} />;
    return inRoom(<output className="text-muted">{t('detail.executiveBriefUnavailable')}</output>);
  };
  // `|| undefined` removes the attribute. With `false`, React would write `data-awaited="false"`,
  // which a selector for the attribute still matches.
  return (
    <section
      data-awaited={room === 'awaited' || undefined}
      className="vl-executive-brief vl-final-summary-tone--green vl-final-summary-shell"
    >
      <SummarySectionHeader
        icon={<ImageIcon size={15} />}
        title={t('detail.executiveBrief')}
        contentId={contentId}
        open={open}
        onToggle={() => setOpen(!open)}
      >
        {open && (
          <div className="vl-executive-brief-actions" data-vl-export-hide="">
            <PictureButton brief={loading || failed ? undefined : brief} />
            <IconButton
              className="vl-reach"
              aria-label={t('detail.executiveBriefRefresh')}
              disabled={loading}
              onClick={reload}
            >
              <RefreshCwIcon size={14} />
            </IconButton>
          </div>
        )}
      </SummarySectionHeader>
      <div
        id={contentId}
        hidden={!open}
        className="vl-executive-brief-content vl-final-summary-section-content"
      >
        {open && content()}
      </div>
    </section>
  );
}
