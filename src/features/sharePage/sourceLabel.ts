import type { TextKey } from '#texts/keys.ts';

const labels: Record<string, TextKey | undefined> = {
  'test-public': 'ui2.miniProgram.share.sourceTest',
  pre: 'ui2.miniProgram.share.sourcePre',
};

/** Names the deployment that a link comes from, where it is not the public one. */
export const shareSourceLabel = labels[import.meta.env.VITE_SHARE_ENVIRONMENT as string];
