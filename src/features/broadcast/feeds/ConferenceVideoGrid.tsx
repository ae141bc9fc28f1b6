import { VideoOffIcon } from '#ui/icons/icons.ts';
import './feeds.css';
import type { ConferenceVideoFeed } from './mediaFeeds.ts';
import { useAttachedTrack } from './useAttachedTrack.ts';

/** Shows one picture of a media room. */
function ConferenceVideoTile({ feed }: { feed: ConferenceVideoFeed }) {
  const { elementRef, control } = useAttachedTrack<HTMLVideoElement>(feed);
  return (
    <div className="relative min-h-0 min-w-0 overflow-clip bg-black text-white">
      {/* Live video has no captions. The transcript is shown beside the player. */}
      <video
        ref={elementRef}
        aria-label={feed.participantName || undefined}
        playsInline
        autoPlay={!control?.paused}
        muted={control?.muted ?? feed.local}
        className="absolute inset-0 size-full object-contain"
      />
      {feed.muted && (
        <span className="absolute inset-0 grid place-items-center bg-black">
          <VideoOffIcon size={22} />
        </span>
      )}
    </div>
  );
}

/** Shows the pictures of a media room. A shared screen fills the stage, with at most two other pictures over it. */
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
