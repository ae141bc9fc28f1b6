/*
 * Holds the state of the sidebar page and feeds it to two previews: the workspace rows and the
 * classic panel. The switches above them set the recording and impersonation flags, and the
 * recording flag reaches both previews. The panel reports navigation, collapsing and account
 * actions back through callbacks, which end in a state change or a toast. Logging out first waits
 * for the dialog that `useLogoutConfirmation` supplies, which has to be rendered here for the
 * question to appear.
 */
import { useState } from 'react';
import { useLogoutConfirmation } from '#features/account/session/useConfirmedLogout.ts';
import { appRoutes } from '#routing/paths.ts';
import { Button } from '#ui/base/Button.tsx';
import { useToast } from '#ui/toast/useToast.ts';
import { DemoSection } from '../DemoSection.tsx';
import { ShellRowsDemo } from './ShellRowsDemo.tsx';
import { type AccountAction, SidebarPanel } from './SidebarPanel.tsx';

const sidebarDemoAccount = { name: '林予安' };
/**
 * `AccountMenu` turns these numbers into the text "Lv3 · 36%".
 */
const sidebarDemoGrowth = { level: 3, progress: 36 };

const SampleWorkspace = () => (
  <div className="flex min-w-[min(100%,16rem)] flex-1 flex-col gap-4 p-6 sm:p-8">
    <p className="text-xs font-medium text-accent">工作区</p>
    <h3 className="text-2xl font-semibold">今天，从一次对话开始</h3>
    <p className="text-muted">菜单栏变宽或收起时，这一列自己让出位置，内容不会被遮住。</p>
    <div className="vl-card grid max-w-md gap-1 p-4">
      <p className="font-medium">本周产品讨论</p>
      <p className="text-muted">先完成录音和工作模式的衔接，再整理访谈。</p>
      <p className="mt-1 text-xs text-faint">10:30 · 42 分钟 · 4 人参加</p>
    </div>
    <p className="mt-auto text-xs text-faint">宽度在 208 到 400 像素之间，刷新后恢复默认。</p>
  </div>
);

/** Shows the sidebars of `WorkspaceFrame` and `ClassicFrame` with sample data. All actions affect only this page. */
export function SidebarDemo() {
  const showToast = useToast();
  const [askLogout, logoutDialog] = useLogoutConfirmation();
  // Typed as a plain `string` because `onNavigate` hands over a string path, and the state starts
  // on the record page.
  const [selectedPath, select] = useState<string>(appRoutes.record);
  const [collapsed, setCollapsed] = useState(false);
  // `ShellRowsDemo` can change this flag too, through `onRecording`, so the switch above and the
  // first row of the workspace sidebar stay in step.
  const [recording, setRecording] = useState(false);
  const [impersonating, setImpersonating] = useState(false);
  const [hasNotifications, setHasNotifications] = useState(true);

  // Repeats the starting values of the `useState` calls above, so a changed default has to be
  // changed here as well. State held further down, such as the workspace mode or the deleted
  // recordings in `ShellRowsDemo`, is not touched.
  function reset() {
    select(appRoutes.record);
    setCollapsed(false);
    setRecording(false);
    setImpersonating(false);
    setHasNotifications(true);
  }

  // An action matches one of the three checks at most, so their order does not matter. The
  // function is async for the logout question alone; the other two actions finish without waiting.
  async function act(action: AccountAction) {
    if (action === 'settings') showToast('账号设置入口 · 演示状态', 'success');
    if (action === 'notifications') {
      // Clears the unread state that the bell shows. In this demo only `reset` sets it again.
      setHasNotifications(false);
      showToast('通知已读 · 演示状态', 'success');
    }
    // The `&&` keeps the dialog closed for other actions, and the toast appears only if the answer
    // is yes.
    if (action === 'logout' && (await askLogout())) showToast('退出登录演示已完成', 'success');
  }

  // Built on each render so that `on` holds the current value; a click passes `!on` to the
  // matching setter. The labels double as React keys and must differ.
  const switches = [
    { label: '录音中', on: recording, change: setRecording },
    { label: '模拟身份', on: impersonating, change: setImpersonating },
  ];
  return (
    <DemoSection id="sidebar" hint="拖动右边缘调整宽度，双击恢复默认；也可以试试收起和账号下拉。">
      <div className="-mt-4 flex flex-wrap gap-2" lang="zh-CN">
        {switches.map(({ label, on, change }) => (
          <Button
            key={label}
            variant={on ? 'primary' : 'secondary'}
            size="sm"
            aria-pressed={on}
            onClick={() => change(!on)}
          >
            {label}
          </Button>
        ))}
        <Button variant="ghost" size="sm" onClick={reset}>
          重置
        </Button>
      </div>
      <div className="grid grid-cols-1 items-start gap-6 md:grid-cols-[auto_1fr]" lang="zh-CN">
        <ShellRowsDemo recording={recording} onRecording={setRecording} />
      </div>
      <div
        className="flex min-h-140 flex-wrap overflow-x-auto rounded-xl border border-line bg-bg"
        lang="zh-CN"
      >
        <SidebarPanel
          selectedPath={selectedPath}
          onNavigate={select}
          collapsed={collapsed}
          onToggle={() => setCollapsed(!collapsed)}
          account={sidebarDemoAccount}
          growth={sidebarDemoGrowth}
          recording={recording}
          hasNotifications={hasNotifications}
          impersonating={impersonating}
          onExitImpersonation={() => setImpersonating(false)}
          onAction={(action) => void act(action)}
        />
        <SampleWorkspace />
      </div>
      <p className="text-xs text-muted" lang="zh-CN">
        交互预览 · 示例账号，操作仅作用于本页。
      </p>
      {logoutDialog}
    </DemoSection>
  );
}
