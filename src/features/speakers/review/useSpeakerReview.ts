import '#base/unbuilt.ts';
import type { MomentDetail } from '#features/moments/momentDetail.ts';

interface SpeakerReview {
  /** The speakers of a moment who can be named. */
  candidates: readonly { speaker_id: string }[];
  /** How many of them wait for a name. */
  pending: number;
  reviewId?: string;
  showAllSpeakers: () => void;
  confirmCurrent: (choice: { speakerId: string; displayName: string }) => Promise<boolean>;
}

const nobody: SpeakerReview = {
  candidates: [],
  pending: 0,
  showAllSpeakers: () => {},
  confirmCurrent: async () => false,
};

/** Who speaks in a moment, and the way to name them. */
export const useSpeakerReview: (
  momentId: number,
  detail: MomentDetail | undefined,
  enabled: boolean,
) => SpeakerReview = () => nobody;
