/*
 * Lets the reader try the Apple buttons in their different states without any request. Three local
 * flags stand for what an account would report, and the buttons on the card change them. The
 * sign-in button only shows a toast, while linking and unlinking change `bound`.
 */
import { useState } from 'react';
import { AppleAccountActions } from '#features/account/signin/binding/AppleAccountActions.tsx';
import { AppleSignInButton } from '#features/account/signin/external/AppleSignInButton.tsx';
import { Button } from '#ui/base/Button.tsx';
import { Card } from '#ui/common/Card.tsx';
import { useToast } from '#ui/toast/useToast.ts';

/** Shows the buttons for signing in with Apple and for linking an Apple account. Their actions are only simulated. */
export function AppleSignInDemo() {
  const showToast = useToast();
  // Shared by the sign-in button and the account actions. No timer ends the waiting state; it
  // lasts until the reader switches it off.
  const [busy, setBusy] = useState(false);
  const [bound, setBound] = useState(false);
  // Passed on as `canUnbind`, so the reader can compare an account that has another way to sign in
  // with one that has not.
  const [hasOtherMethod, setOtherMethod] = useState(false);
  return (
    <section aria-label="Apple 登录组件" className="grid content-start gap-3" lang="zh-CN">
      <h3 className="text-base font-semibold">Apple 登录</h3>
      <Card className="max-w-md items-start px-4">
        <p className="text-muted">仅演示按钮与等待状态，不发起授权。</p>
        <Button variant="secondary" size="sm" onClick={() => setBusy(!busy)}>
          切换等待状态
        </Button>
        <AppleSignInButton busy={busy} onClick={() => showToast('演示：Apple 登录', 'info')} />
        <Button variant="secondary" size="sm" onClick={() => setOtherMethod(!hasOtherMethod)}>
          {hasOtherMethod ? '移除其他登录方式（演示）' : '添加其他登录方式（演示）'}
        </Button>
        <AppleAccountActions
          canBind
          bound={bound}
          canUnbind={hasOtherMethod}
          busy={busy}
          onBind={() => setBound(true)}
          onUnbind={async () => {
            // Nothing can fail here, so the promise always resolves to `true`.
            setBound(false);
            return true;
          }}
        />
      </Card>
    </section>
  );
}
