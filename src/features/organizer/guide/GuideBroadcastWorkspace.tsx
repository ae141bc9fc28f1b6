/*
 * Puts the broadcast console on screen for the guide's broadcast steps, fed with constants and the
 * demo conference. The step's target decides whether the console looks idle or recording, so no
 * separate recording state exists that could disagree with the step. The open tab, the following
 * of the transcript and jumps within it work as local state. Starting a recording merely calls
 * onNext, which makes the page pass the next target back in.
 */
import { useRef, useState } from 'react';
import { PublisherFrame } from '#features/broadcast/publisher/PublisherFrame.tsx';
import type { ConferenceMainTab } from '#features/conference/useConferenceSessionTab.ts';
import { useTranscriptJump } from '#features/live/session/useTranscriptJump.ts';
import { formatClock } from '#i18n/formatClock.ts';
import { useTranslation } from '#i18n/texts.ts';
import { VideoOffIcon } from '#ui/icons/icons.ts';
import { useScrollFollow } from '#ui/list/useScrollFollow.ts';
import { broadcastView } from '../broadcastConsole/view/broadcastView.ts';
import { ConferenceBroadcastWorkspace } from '../broadcastConsole/view/ConferenceBroadcastWorkspace.tsx';
import type { DemoConference } from './demoConference.ts';
import { demoTalk } from './demoTalk.ts';
import type { BroadcastStepTarget } from './guideSteps.ts';

interface GuideBroadcastWorkspaceProps {
  demo: DemoConference;
  target: BroadcastStepTarget;
  onNext: () => void;
}

/**
 * 768 seconds are 12 minutes and 48 seconds. The clock shows this fixed value in the recording
 * steps and 0 before them.
 */
const elapsedSeconds = 768;
const levels = [0.12, 0.3, 0.48, 0.72, 0.38, 0.56, 0.26, 0.62, 0.44, 0.2];

/** Shows the broadcast console with sample data, without opening a camera or a microphone. */
export function GuideBroadcastWorkspace({ demo, target, onNext }: GuideBroadcastWorkspaceProps) {
  const { t } = useTranslation();
  const { conference, sessions, venues } = demo;
  // The guide's changes map or replace sessions but never remove one, so the first session exists
  // and `session!` below holds.
  const [session] = sessions;
  const [tab, setTab] = useState<ConferenceMainTab>('summary');
  const transcriptScrollRef = useRef<HTMLDivElement>(null);
  const transcriptFollow = useScrollFollow(transcriptScrollRef, false);
  // The callback opens the transcript tab, because the console starts on the summary and a jump
  // needs the transcript on display.
  const [transcriptPaneRef, jumpToSegment] = useTranscriptJump(() => setTab('transcript'));
  // The step 'broadcast-record' still counts as idle, since it asks the user to start. The step
  // after it shows the result.
  const isRecording = target === 'audience-link' || target === 'complete';
  const phase = isRecording ? 'recording' : 'idle';
  // The venue is optional here, unlike the session: the user can delete venues in the earlier
  // steps, down to an empty list.
  const shownTarget = {
    conference_id: conference.conference_id,
    conference_slug: conference.slug,
    conference_name: conference.name,
    session_id: session!.session_id,
    session_title: session!.title,
    venue_id: venues[0]?.venue_id,
  };
  // The step 'complete' passes no guideTarget, so the console is told to highlight nothing at the
  // end.
  return (
    <ConferenceBroadcastWorkspace
      target={shownTarget}
      broadcast={broadcastView({ target: shownTarget }, { phase })}
      publisher={
        <PublisherFrame
          stage={<VideoOffIcon size={22} />}
          action={
            !isRecording && (
              <p className="text-sm text-muted">{t('conference.media.publisherIdle')}</p>
            )
          }
        />
      }
      phase={phase}
      elapsedLabel={formatClock(isRecording ? elapsedSeconds : 0)}
      waveformLevels={levels}
      conferenceAttachStatus={isRecording ? 'attached' : 'idle'}
      segments={demoTalk.segments}
      partialSegment={undefined}
      liveSummary={demoTalk.summary}
      tab={tab}
      onTabChange={setTab}
      transcriptPaneRef={transcriptPaneRef}
      transcriptScrollRef={transcriptScrollRef}
      transcriptFollow={transcriptFollow}
      onJumpToSegment={jumpToSegment}
      onStartRecording={onNext}
      onPauseRecording={() => {}}
      onStopRecording={() => {}}
      onRetryAttachment={() => {}}
      guideTarget={target === 'complete' ? undefined : target}
    />
  );
}
