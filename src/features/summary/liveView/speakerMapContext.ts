import { createContext, type ReactNode, useContext } from 'react';
import type { SpeakerCorrectionEntry } from '#models/speakers/correctionEntry.ts';
import type { SpeakerMap } from '#models/speakers/map/speakerMap.ts';
import type { LiveTranscriptSegment } from '#models/transcripts/liveTranscriptSegment.ts';

/** The speakers of a live transcript, and their correction by the user. */
export interface LiveSpeakers {
  /** Lets the user correct the speaker of a line. Undefined while no correction can be sent. */
  edit?: (segment: LiveTranscriptSegment) => void;
  map?: SpeakerMap;
  /** Id of the summary run. Empty if there is none. */
  runId: string;
  /** The latest correction in this run. */
  entry?: SpeakerCorrectionEntry;
  /** Shows the progress of the latest correction. */
  status: ReactNode;
}

export const LiveSpeakerMapContext = createContext<LiveSpeakers | undefined>(undefined);

export const useLiveSpeakerMap = (): LiveSpeakers | undefined => useContext(LiveSpeakerMapContext);
