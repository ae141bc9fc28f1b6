import type { ReactNode } from 'react';
import { useTranslation } from '#texts/texts.ts';
import { ConferenceResizableSplit } from './ConferenceResizableSplit.tsx';
import {
  ConferenceSidebarTabs,
  type ConferenceSidebarTabsProps,
} from './ConferenceSidebarTabs.tsx';

export interface ConferenceMediaColumn {
  /** The live picture or the replay. */
  media?: ReactNode;
  /** Who speaks, and what can be done with the session. */
  mediaInfo?: ReactNode;
  mediaFooter?: ReactNode;
}

/** A session to see and to read, while it runs as afterwards. */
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
          {media}
          {mediaInfo}
          {mediaFooter}
        </section>
      }
      reading={<ConferenceSidebarTabs {...reading} />}
    />
  );
}
