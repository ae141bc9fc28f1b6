import type { ReactNode, Ref, RefObject } from 'react';
import type { ConferenceMainTab } from '#features/conference/useConferenceSessionTab.ts';
import type { ConferenceLiveState } from '#features/live/events/liveState.ts';
import type { LiveTranscriptHandle } from '#features/live/transcript/useLiveTranscript.ts';
import type { RecorderState } from '#features/recorderState/state.ts';
import type { ConferenceRecordingTarget } from '#models/conferences/target.ts';
import type { ScrollFollow } from '#ui/list/useScrollFollow.ts';
import type { GuideTarget } from '../../guideMark.ts';
import type { ConsoleTranscriptConnection } from '../followTranscript.ts';
import type { BroadcastView } from './broadcastView.ts';

/** Everything that the broadcast workspace shows, and the actions that it offers. */
export interface BroadcastWorkspaceProps
  extends
    Pick<
      RecorderState,
      'phase' | 'segments' | 'partialSegment' | 'liveSummary' | 'conferenceAttachStatus'
    >,
    Partial<
      Pick<
        RecorderState,
        | 'resuming'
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
  broadcast: BroadcastView;
  organizerName?: string;
  /** The panel that sends the video to the audience. */
  publisher: ReactNode;
  microphoneControl?: ReactNode;
  transcriptionModeControl?: ReactNode;
  translationControl?: ReactNode;
  uploadNotice?: ReactNode;
  elapsedLabel: ReactNode;
  /** Sample levels for the guide. Without them, the workspace shows the levels of the running recording. */
  waveformLevels?: readonly number[];
  error?: string;
  tab: ConferenceMainTab;
  onTabChange: (tab: ConferenceMainTab) => void;
  transcriptPaneRef: Ref<LiveTranscriptHandle>;
  transcriptScrollRef: RefObject<HTMLDivElement | null>;
  transcriptFollow: ScrollFollow;
  onJumpToSegment: (segmentId: string) => void;
  onStartRecording: () => void;
  onStopRecording: () => void;
  /** Undefined if the recording can't be paused. */
  onPauseRecording?: () => void;
  onResumeRecording?: () => void;
  onRetryAttachment: () => void;
  /** The live transcript and summary of another device's recording. */
  remoteLiveState?: ConferenceLiveState;
  transcriptConnection?: ConsoleTranscriptConnection;
  onConnectTranscript?: () => void;
  onDisconnectTranscript?: () => void;
  guideTarget?: GuideTarget;
}
