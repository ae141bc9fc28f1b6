/*
 * Shows how `LoadFailedView` changes with the `cause` it gets, and how a real card looks when its
 * data fails to load. The sample errors are built once at module level and passed in as props, so
 * no request is needed to reach these states. The retry handlers are all `demoRetry`.
 */
import { weeklyReview } from '#features/profilePage/activity/weeklyReview.ts';
import { ReportedFailure } from '#transport/failures/errors.ts';
import { LoadFailedView } from '#ui/status/LoadFailedView.tsx';
import { WeeklyReviewCard } from '../weeklyReview/WeeklyReviewCard.tsx';
import { demoRetry } from './demoRetry.ts';
import { StateExample, StateGroup } from './StateExample.tsx';

/**
 * Adds `code` to a real `Error`, so the value keeps its message and stack and still passes an
 * `instanceof Error` check.
 */
const networkError = Object.assign(new Error('Network Error'), { code: 'ERR_NETWORK' });
/**
 * Carries neither a code nor a status, so it gives the card no specific reason for the failure.
 */
const anyFailure = new Error('demo');
/**
 * Built from no data, because the card needs a `review` even when it shows an error.
 */
const emptyReview = weeklyReview(undefined, []);
/**
 * Builds an error that differs only in its status, which lets the 404 and 403 examples share the
 * rest.
 */
const refusal = (status: number) => new ReportedFailure('demo', undefined, status);

export const LoadFailures = () => (
  <StateGroup
    id="load-failed"
    title="加载失败 · 按原因切换"
    hint="断网显示断网图标，恢复后自动重试；404 与 403 说明原因，不提供重试；其余点一下整块就重试。设置 toastError 时另外写出原因，这里的示例都没有设置。"
  >
    <StateExample label="通用失败 · block" where="对话构成、画像洞察、分享卡片">
      <LoadFailedView message="对话构成暂时无法加载" onRetry={demoRetry} />
    </StateExample>
    <StateExample label="网络断开 · cause=网络错误 / 离线" where="离线或请求没到服务端">
      <LoadFailedView message="对话构成暂时无法加载" cause={networkError} onRetry={demoRetry} />
    </StateExample>
    <StateExample label="内容不存在 · cause=404" where="记录、人物、会议已被删除">
      <LoadFailedView cause={refusal(404)} onRetry={demoRetry} />
    </StateExample>
    <StateExample label="没有权限 · cause=403" where="别人分享后收回、非成员访问">
      <LoadFailedView cause={refusal(403)} onRetry={demoRetry} />
    </StateExample>
    <StateExample label="行内 · inline" where="待办、画像段落这类一行位置">
      <div className="grid w-full gap-1">
        <h4 className="font-medium">今日待办</h4>
        <LoadFailedView variant="inline" message="待办暂时无法加载" onRetry={demoRetry} />
      </div>
    </StateExample>
    <figure className="grid content-start gap-2">
      <figcaption className="text-xs text-muted">首页真实卡片 · 本周回顾失败态</figcaption>
      <WeeklyReviewCard review={emptyReview} error={anyFailure} onRetry={demoRetry} />
    </figure>
  </StateGroup>
);
