/*
 * Shows the empty state that explains a missing microphone permission and offers a way to grant
 * it. The button shows a toast and asks the browser for nothing.
 */
import { Button } from '#ui/base/Button.tsx';
import { EmptyState } from '#ui/common/EmptyState.tsx';
import { useToast } from '#ui/toast/useToast.ts';
import { StateExample, StateGroup } from './StateExample.tsx';

export function PermissionStates() {
  // Supplies the only effect of the button, so the example stays in the unauthorised state after a
  // click.
  const showToast = useToast();
  return (
    <StateGroup title="权限" hint="没有麦克风权限时，说明原因，并给出去开启的路。">
      <StateExample label="麦克风未授权 · art=mic-permission" where="录音页、会中录音">
        <EmptyState
          art="mic-permission"
          title="需要麦克风权限"
          hint="允许 Vorlane 使用麦克风后才能开始录音。"
          action={
            <Button size="sm" onClick={() => showToast('演示：打开系统设置', 'info')}>
              去开启
            </Button>
          }
        />
      </StateExample>
    </StateGroup>
  );
}
