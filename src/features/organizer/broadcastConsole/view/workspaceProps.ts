import type { ReactNode, Ref, RefObject } from 'react';
import type { ConferenceMainTab } from '#features/conference/useConferenceSessionTab.ts';
import type { ConferenceLiveState } from '#features/live/events/liveState.ts';
import type { LiveTranscriptHandle } from '#features/live/transcript/useLiveTranscript.ts';
import type { RecordingLevelBarsProps } from '#features/microphone/levels/RecordingLevelBars.tsx';
import type { RecorderState } from '#features/recorderState/state.ts';
import type { ConferenceRecordingTarget } from '#models/conferences/target.ts';
import type { ScrollFollow } from '#ui/list/useScrollFollow.ts';
import type { GuideTarget } from '../../guideMark.ts';
import type { BroadcastState } from '../broadcastSteps.ts';
import type { ConsoleTranscriptConnection } from '../followTranscript.ts';

/** How far a broadcast and its recording are. */
export interface BroadcastPhase
  extends
    Pick<RecorderState, 'phase'>,
    Partial<Pick<RecorderState, 'resuming' | 'pauseReason' | 'conferenceLoss'>>,
    Partial<Pick<BroadcastState, 'busy' | 'stopped'>> {
  /** Its organizers have taken the session away from its audience. */
  hidden?: boolean;
  /** It was over before the planned start of its session, so that its audience doesn't get it. */
  endedEarly?: boolean;
  /** Another device has opened the broadcast, and nobody has ended it. */
  sentElsewhere?: boolean;
}

/** Everything that the workspace of a broadcast shows, and what can be done there. */
export interface BroadcastWorkspaceProps
  extends
    BroadcastPhase,
    Pick<RecorderState, 'segments' | 'partialSegment' | 'liveSummary' | 'conferenceAttachStatus'>,
    Partial<
      Pick<
        RecorderState,
        | 'finishStage'
        | 'finishProgress'
        | 'resumeStage'
        | 'saving'
        | 'localCommitPending'
        | 'transcribeStatus'
        | 'conferenceAttachError'
      >
    > {
  target: ConferenceRecordingTarget;
  organizerName?: string;
  /** Sends the picture. */
  publisher: ReactNode;
  microphoneControl?: ReactNode;
  transcriptionModeControl?: ReactNode;
  translationControl?: ReactNode;
  uploadNotice?: ReactNode;
  elapsedLabel: ReactNode;
  waveformLevels: readonly number[];
  /** Tells of later levels, so that the workspace is not drawn again for each. */
  followLevels?: RecordingLevelBarsProps['follow'];
  error?: string;
  tab: ConferenceMainTab;
  onTabChange: (tab: ConferenceMainTab) => void;
  transcriptPaneRef: Ref<LiveTranscriptHandle>;
  transcriptScrollRef: RefObject<HTMLDivElement | null>;
  transcriptFollow: ScrollFollow;
  onJumpToSegment: (segmentId: string) => void;
  onStartRecording: () => void;
  onStopRecording: () => void;
  /** Absent where the recording cannot be paused. */
  onPauseRecording?: () => void;
  onResumeRecording?: () => void;
  onRetryAttachment: () => void;
  /** What is said in a broadcast that another device records. */
  remoteLiveState?: ConferenceLiveState;
  transcriptConnection?: ConsoleTranscriptConnection;
  onConnectTranscript?: () => void;
  onDisconnectTranscript?: () => void;
  guideTarget?: GuideTarget;
}
