import { singleFlight } from '#base/singleFlight.ts';
import { currentSessionGeneration } from '#transport/session/generation.ts';
import { growthApi } from '../api.ts';
import type { GrowthFeedbackRecord } from './records.ts';

/** What the user has earned and not read yet. Whoever asks for it at the same time shares the request. */
export const fetchUnreadFeedback: (userId: number) => Promise<GrowthFeedbackRecord[]> =
  singleFlight(
    (_userId: number) => growthApi.listGrowthFeedback(),
    (userId) => `${currentSessionGeneration()} ${userId}`,
  );
