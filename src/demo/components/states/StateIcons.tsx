/*
 * Draws each kind in `stateArtKinds` with its Chinese label and its code name. The grid follows
 * that list, so a new kind appears without a change to the markup.
 */
import { Card } from '#ui/common/Card.tsx';
import { stateArtKinds, type StateArtKind } from '#ui/motion/stateArt.ts';
import { StateArt } from '#ui/motion/StateArt.tsx';
import { StateGroup } from './StateExample.tsx';

/**
 * The `Record` type demands a label for each `StateArtKind`, so a new kind fails type checking
 * until it has one here. The order of the entries has no effect on the page.
 */
const stateArtLabels: Record<StateArtKind, string> = {
  empty: '空内容',
  'load-failed': '加载失败',
  offline: '网络断开',
  'no-results': '无搜索结果',
  locked: '没有权限',
  'not-found': '页面不存在',
  error: '出错了',
  processing: '处理中',
  'mic-permission': '麦克风权限',
  'update-required': '需要更新',
};

/**
 * The card spans all columns of the group, because the inner grid needs the full width for five
 * icons in a row.
 */
export const StateIcons = () => (
  <StateGroup
    title="状态图标"
    hint="中性、提醒、危险三种色调，小中大三种尺寸；处理中的沙漏会缓缓流动，减弱动态时静止。"
  >
    <Card className="col-span-full px-4">
      <div className="grid grid-cols-2 gap-6 sm:grid-cols-5">
        {stateArtKinds.map((kind) => (
          <figure key={kind} className="grid justify-items-center gap-2 text-center">
            <StateArt kind={kind} />
            <figcaption className="grid">
              {stateArtLabels[kind]}
              <code className="text-xs text-faint">{kind}</code>
            </figcaption>
          </figure>
        ))}
      </div>
    </Card>
  </StateGroup>
);
