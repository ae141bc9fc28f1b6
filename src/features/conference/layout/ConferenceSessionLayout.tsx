import { type ReactNode, useState } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { ResizeHandle } from '#ui/geometry/ResizeHandle.tsx';
import { useElementWidth } from '#ui/geometry/useElementWidth.ts';
import {
  ConferenceSidebarTabs,
  type ConferenceSidebarTabsProps,
} from './ConferenceSidebarTabs.tsx';
import { defaultRail, railWidth } from './railWidth.ts';
import './layout.css';

interface ConferenceResizableSplitProps {
  /** Accessible name of the divider. */
  label: string;
  media: ReactNode;
  reading: ReactNode;
}

/**
 * Shows picture and text side by side, with a divider that the user can move. On small screens, the text is below the
 * picture.
 */
function ConferenceResizableSplit({ label, media, reading }: ConferenceResizableSplitProps) {
  const [attach, width] = useElementWidth();
  const [ratio, setRatio] = useState<number>();
  const { min, max, rail } = railWidth(width, ratio);
  return (
    <div
      ref={attach}
      className="vl-conference-split"
      style={{ '--vl-conf-rail': width > 0 ? `${rail}px` : `${defaultRail * 100}%` }}
    >
      {media}
      <div className="vl-conference-split__reading">
        <ResizeHandle
          edge="start"
          width={Math.round(rail)}
          min={Math.round(min)}
          max={Math.round(max)}
          keyStep={32}
          label={label}
          onResize={(newWidth) => setRatio(railWidth(width, newWidth / width).rail / width)}
          onReset={() => setRatio(undefined)}
        />
        {reading}
      </div>
    </div>
  );
}

export interface ConferenceMediaColumn {
  /** Live picture or replay. */
  media?: ReactNode;
  /** Speakers of the session, and its actions, such as the export menu. */
  mediaInfo?: ReactNode;
  mediaFooter?: ReactNode;
}

/** Arranges the picture and the texts of a session, both during the broadcast and afterwards. */
export function ConferenceSessionLayout({
  media,
  mediaInfo,
  mediaFooter,
  ...reading
}: ConferenceMediaColumn & ConferenceSidebarTabsProps) {
  const { t } = useTranslation();
  const title = t('conference.media.viewerTitle');
  return (
    <ConferenceResizableSplit
      label={`${title} / ${t('detail.summaryTab')}`}
      media={
        <section aria-label={title} className="vl-conference-split__media">
          <div className="vl-conference-picture">{media}</div>
          <div className="vl-conference-tools-row">{mediaInfo}</div>
          {mediaFooter}
        </section>
      }
      reading={<ConferenceSidebarTabs {...reading} />}
    />
  );
}
