/*
 * Lines up three forms of `EmptyState` for comparison: no content yet, no search results, and the
 * compact form for small lists. The first two use a named `art` and offer an action, while the
 * compact one takes an `icon` and has no action.
 */
import { Button } from '#ui/base/Button.tsx';
import { EmptyState } from '#ui/common/EmptyState.tsx';
import { FileSearchIcon, MicIcon } from '#ui/icons/icons.ts';
import { useToast } from '#ui/toast/useToast.ts';
import { StateExample, StateGroup } from './StateExample.tsx';

export function EmptyStates() {
  // Both action buttons end in a toast. No recording starts and no filter is cleared, so the
  // examples look the same after a click.
  const showToast = useToast();
  return (
    <StateGroup title="空状态" hint="整块空状态用圆底状态图标；列表里的小空位用无底的紧凑图标。">
      <StateExample label="空内容 · art=empty" where="时间轴、待办、人物列表首次使用">
        <EmptyState
          art="empty"
          title="还没有记录"
          hint="开始一段对话，让想法留在这里。"
          action={
            <Button size="sm" onClick={() => showToast('这是空状态的主操作', 'info')}>
              <MicIcon size={14} />
              开始录音
            </Button>
          }
        />
      </StateExample>
      <StateExample label="无结果 · art=no-results" where="搜索、筛选没有命中">
        <EmptyState
          art="no-results"
          title="没有找到相关记录"
          hint="换个关键词，或清除筛选条件再试。"
          action={
            <Button
              size="sm"
              variant="secondary"
              onClick={() => showToast('已清除筛选', 'success')}
            >
              清除筛选
            </Button>
          }
        />
      </StateExample>
      <StateExample label="紧凑空位 · compact" where="侧栏、弹层里的小列表">
        <EmptyState
          compact
          icon={FileSearchIcon}
          title="暂无附件"
          hint="上传的文件会出现在这里。"
        />
      </StateExample>
    </StateGroup>
  );
}
