import './feeds.css';
import { ConferenceVideoTile } from './ConferenceVideoTile.tsx';
import type { ConferenceVideoFeed } from './mediaFeeds.ts';

/** The pictures of a media room. A shared screen fills the stage, with two faces over it at most. */
export function ConferenceVideoGrid({ feeds }: { feeds: readonly ConferenceVideoFeed[] }) {
  const stage = feeds.find(({ source }) => source === 'screen_share');
  const faces = feeds.filter((feed) => feed !== stage).slice(0, stage ? 2 : undefined);
  return (
    <div
      className="vl-live-feeds"
      data-layout={(stage && 'stage') || (faces.length > 1 && 'pairs') || undefined}
    >
      {[...(stage ? [stage] : []), ...faces].map((feed) => (
        <ConferenceVideoTile key={feed.id} feed={feed} />
      ))}
    </div>
  );
}
