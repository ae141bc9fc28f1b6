import { createContext, type ReactNode, useContext } from 'react';
import type { LiveTranscriptSegment } from '#models/transcripts/liveTranscriptSegment.ts';
import type { SpeakerCorrectionEntry } from '#models/speakers/correctionEntry.ts';
import type { SpeakerMap } from '#models/speakers/map/speakerMap.ts';

/** Who speaks in a live view, and how the user says otherwise. */
export interface LiveSpeakers {
  /** Asks who speaks in a line. Absent while the service cannot be told. */
  edit?: (segment: LiveTranscriptSegment) => void;
  map?: SpeakerMap;
  /** Empty without a summary run. */
  runId: string;
  /** The newest correction of the run. */
  entry?: SpeakerCorrectionEntry;
  /** Shows how far that correction has come. */
  status: ReactNode;
}

export const LiveSpeakerMapContext = createContext<LiveSpeakers | undefined>(undefined);

export const useLiveSpeakerMap = (): LiveSpeakers | undefined => useContext(LiveSpeakerMapContext);
