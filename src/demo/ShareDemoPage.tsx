/*
 * Feeds a locally built share and a sample recording into the viewer for shared moments. Playback
 * and transcript are linked in both directions: the player reports its time, which becomes the id
 * of the played segment, and the viewer gets a `seek` function that moves the player. Inside the
 * mini program, the page offers that host's share actions and recents link, and leaves out the
 * fallback for the back button.
 */
import { useMemo, useState } from 'react';
import { activeSegmentAt } from '#features/moments/playback/activeSegment.ts';
import {
  RecordingPlayer,
  type RecordingPlayerHandle,
} from '#features/moments/playback/RecordingPlayer.tsx';
import { MiniProgramRecentsLink } from '#features/sharePage/miniProgram/MiniProgramRecentsLink.tsx';
import { MiniProgramShareActions } from '#features/sharePage/miniProgram/MiniProgramShareActions.tsx';
import { useMiniProgramShare } from '#features/sharePage/miniProgram/useMiniProgramShare.ts';
import { ShareMomentViewer } from '#features/sharePage/viewer/ShareMomentViewer.tsx';
import type { ShareTab } from '#features/sharePage/viewer/shareTabs.ts';
import { useIsMiniProgram } from '#hosts/miniProgram.ts';
import { useTranslation } from '#i18n/texts.ts';
import { appRoutes } from '#routing/paths.ts';
import { usePageTitle } from '#ui/page/usePageTitle.ts';
import { recordingCredit, sampleRecording } from './share/sampleRecording.ts';
import { buildDemoShare } from './share/sampleShare.ts';
import { ShareDemoAttribution } from './share/ShareDemoAttribution.tsx';
import { ShareDemoNotice } from './share/ShareDemoNotice.tsx';

/** Shows a sample of a shared meeting, for visitors who have no share link. */
export default function ShareDemoPage() {
  const { t } = useTranslation();
  const inMiniProgram = useIsMiniProgram();
  // The function is passed, not called, so React builds the share for the first render and keeps
  // it. A rebuilt share could change the data under the player.
  const [share] = useState(buildDemoShare);
  const { moment, transcript } = share;
  const recordingName = moment.title || t('share.recording');
  // Keeps the same recording object until the name changes, for instance when an untitled moment
  // gets its fallback name in another language.
  const recording = useMemo(() => sampleRecording(recordingName), [recordingName]);
  // State instead of a plain ref: when the player mounts, the page renders again and `seek`
  // becomes available. While there is no player, `seek` is undefined.
  const [player, setPlayer] = useState<RecordingPlayerHandle | null>(null);
  const [playedSegmentId, setPlayedSegmentId] = useState<string>();
  // Stays undefined until the viewer reports a chosen tab.
  const [tab, setTab] = useState<ShareTab>();
  const card = { title: moment.title, path: appRoutes.shareDemo };
  // The hook must run on each render, so outside the mini program it gets undefined instead of
  // being skipped.
  useMiniProgramShare(inMiniProgram ? card : undefined);
  usePageTitle(moment.title);

  return (
    <ShareMomentViewer
      share={share}
      backFallback={inMiniProgram ? undefined : appRoutes.home}
      notice={<ShareDemoNotice synthetic={!recordingCredit} />}
      headerActions={inMiniProgram && <MiniProgramRecentsLink />}
      recording={
        <RecordingPlayer
          ref={setPlayer}
          momentId={moment.id}
          recording={recording}
          // The URL of the sample recording never expires, so the same recording is returned.
          renewRecording={() => Promise.resolve(recording)}
          onTimeChange={(time) =>
            setPlayedSegmentId(activeSegmentAt(transcript?.segments ?? [], time))
          }
        />
      }
      playedSegmentId={playedSegmentId}
      tab={tab}
      onTabChange={setTab}
      seek={player ? (time) => player.seekTo(time, { play: true }) : undefined}
      footer={
        <>
          {recordingCredit && (
            <ShareDemoAttribution {...recordingCredit} linkable={!inMiniProgram} />
          )}
          {inMiniProgram && <MiniProgramShareActions card={card} />}
        </>
      }
    />
  );
}
