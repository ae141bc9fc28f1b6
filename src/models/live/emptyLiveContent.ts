/*
 * Holds live content without any lines, run or speaker map.
 */
import { emptyLiveSummary } from '#models/liveSummary/model.ts';
import type { LiveContent } from './liveContent.ts';

export const emptyLiveContent: LiveContent = { segments: [], summary: emptyLiveSummary };
