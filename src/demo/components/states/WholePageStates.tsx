/*
 * Previews full-page states inside cards: page not found, load failure, crash and outdated
 * browser. `StatusScreen` draws three of them from its props and children, and `CrashScreen` draws
 * the crash with a sample trace id. The home and retry buttons only show a toast, but the link on
 * the last screen opens a real page in a new tab, so the demo stays open.
 */
import { Button } from '#ui/base/Button.tsx';
import { Card } from '#ui/common/Card.tsx';
import { ArrowUpRightIcon, RefreshCwIcon } from '#ui/icons/icons.ts';
import { CrashScreen } from '#ui/page/CrashScreen.tsx';
import { StatusScreen } from '#ui/page/StatusScreen.tsx';
import { useToast } from '#ui/toast/useToast.ts';
import { StateGroup } from './StateExample.tsx';

/**
 * The screens get `embedded` because they sit in cards here, and each `StatusScreen` is also told
 * to render as a `div`.
 */
export function WholePageStates() {
  const showToast = useToast();
  // One element is used on two screens. React elements are immutable descriptions, so each place
  // still gets its own button.
  const home = (
    <Button variant="secondary" onClick={() => showToast('演示：回到首页', 'success')}>
      回到首页
    </Button>
  );
  return (
    <StateGroup
      title="整页状态"
      hint="路由出错、应用崩溃、内核过旧：占满整页，给出回首页或重试的路。这里嵌在卡片里预览。"
    >
      <Card>
        <StatusScreen
          embedded
          as="div"
          art="not-found"
          title="页面不存在"
          hint="链接可能已失效，或者这条记录已被删除。"
        >
          {home}
        </StatusScreen>
      </Card>
      <Card>
        <StatusScreen
          embedded
          as="div"
          art="error"
          title="页面加载失败"
          hint="可能是网络波动，稍后再试一次。"
        >
          {home}
          <Button onClick={() => showToast('演示：重新加载', 'success')}>
            <RefreshCwIcon size={16} />
            重试
          </Button>
        </StatusScreen>
      </Card>
      <Card>
        <CrashScreen embedded traceId="demo-7f3a9c21" />
      </Card>
      <Card>
        <StatusScreen
          embedded
          as="div"
          art="update-required"
          title="需要更新浏览器"
          hint="当前浏览器内核过旧，升级到最新版本后再打开 Vorlane。"
        >
          <Button asChild variant="link">
            <a href="/unsupported-browser.html" target="_blank" rel="noreferrer">
              查看线上静态页 <ArrowUpRightIcon size={14} />
            </a>
          </Button>
        </StatusScreen>
      </Card>
    </StateGroup>
  );
}
