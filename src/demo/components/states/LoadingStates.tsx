/*
 * Places the loading indicators side by side: a spinner with text, skeleton bars and rows, and the
 * summary skeleton. All of it is static markup without state, so the placeholders are never
 * replaced by content.
 */
import { SummarySkeleton } from '#features/summary/SummarySkeleton.tsx';
import { Spinner } from '#ui/base/Spinner.tsx';
import { Skeleton } from '#ui/status/Skeleton.tsx';
import { StateExample, StateGroup } from './StateExample.tsx';

/**
 * The three bars differ in width, at 3/4, 1/2 and 2/3, to resemble lines of text.
 */
export const LoadingStates = () => (
  <StateGroup title="加载中" hint="首屏用骨架占位，局部动作用转圈；不出现整块空白。">
    <StateExample label="局部加载 · Spinner" where="按钮、列表底部加载更多">
      <span className="flex items-center gap-2">
        <Spinner size={16} />
        正在准备记录
      </span>
      <fieldset aria-label="加载占位" className="grid w-full gap-2.5">
        <Skeleton className="h-3 w-3/4" />
        <Skeleton className="h-3 w-1/2" />
        <Skeleton className="h-3 w-2/3" />
      </fieldset>
      <Skeleton variant="rows" rows={3} label="列表加载占位（rows 变体）" />
    </StateExample>
    <StateExample label="纪要骨架 · SummarySkeleton" where="记录详情的纪要 / 原文">
      <SummarySkeleton />
    </StateExample>
  </StateGroup>
);
