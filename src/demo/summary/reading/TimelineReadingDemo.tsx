/*
 * Joins the menu, the record list and the record detail into one page that works on local state
 * alone. This component owns the records, the selection, the tab and the favourites, and its
 * children report actions through callbacks. The layout has two separate list flags: one collapses
 * the list on wide screens, and the other switches between list and record on narrow ones.
 * Deleting a record or marking a favourite changes only this state, so a new mount starts from the
 * samples again.
 */
import { useState } from 'react';
import type { Moment } from '#models/moments/moment.ts';
import { appRoutes } from '#routing/paths.ts';
import { Button } from '#ui/base/Button.tsx';
import { cn } from '#ui/base/cn.ts';
import { PanelLeftOpenIcon } from '#ui/icons/icons.ts';
import { useToast } from '#ui/toast/useToast.ts';
import { type AccountAction, SidebarPanel } from '../../components/sidebar/SidebarPanel.tsx';
import { designTalkId, readingSampleRecords } from './readingRecords.ts';
import { type ReadingTab, RecordDetail } from './RecordDetail.tsx';
import { RecordList } from './RecordList.tsx';

const accountName = '林悦';

/** Shows the timeline page with sample records. The selected record is shown in one column. */
export function TimelineReadingDemo({ onBack }: { onBack: () => void }) {
  const showToast = useToast();
  const [isSidebarCollapsed, setSidebarCollapsed] = useState(false);
  // Affects wide screens only. On narrow screens, `isListShown` decides whether the list is
  // visible.
  const [isListCollapsed, setListCollapsed] = useState(false);
  /** Whether narrow screens show the list instead of the record. */
  const [isListShown, setListShown] = useState(false);
  // The sample array is the starting value and is not changed: a removal stores a filtered copy.
  const [records, setRecords] = useState(readingSampleRecords);
  // Undefined means that no record is selected, which happens after the last one is removed.
  const [selectedId, select] = useState<number | undefined>(designTalkId);
  const [tab, setTab] = useState<ReadingTab>('summary');
  const [favourites, setFavourites] = useState<readonly number[]>([]);
  const [isImpersonating, setImpersonating] = useState(true);
  const [hasNews, setNews] = useState(true);
  // The record is looked up by id on each render. If there is no match, the page shows its empty
  // message in place of the detail.
  const record = records.find(({ id }) => id === selectedId);

  // Besides selecting the record, this leaves the list on narrow screens, where the record would
  // otherwise stay hidden behind it. It also goes back to the summary tab, even if the same record
  // is opened again.
  function open({ id }: Moment): void {
    select(id);
    setListShown(false);
    setTab('summary');
  }
  function remove({ id }: Moment): void {
    // The remaining records are needed twice, for the state and for the next selection. `records`
    // still holds the old list until the next render, so it can't be used for the second.
    const left = records.filter((each) => each.id !== id);
    setRecords(left);
    // Only removing the selected record moves the selection. Removing -9102 from the full list
    // selects -9101, the first one left, and removing the last record gives undefined.
    if (id === selectedId) select(left[0]?.id);
    showToast('已移除这条示例记录，刷新可恢复', 'success');
  }
  // Adds the id if it is absent and takes it out if it is present. Both cases create a new array,
  // because React skips an update that gets the same reference.
  const toggleFavourite = (id: number) =>
    setFavourites(
      favourites.includes(id) ? favourites.filter((each) => each !== id) : [...favourites, id],
    );

  function navigate(path: string): void {
    // Other menu entries only show a message, and the page stays where it is.
    if (path !== appRoutes.timeline) {
      showToast('此预览展示时间轴与纪要，其他菜单请在正式页面使用', 'info');
      return;
    }
    // Choosing the timeline entry brings the list back at any width, so both list flags are set.
    setListCollapsed(false);
    setListShown(true);
  }
  // The `Record` type requires a handler for each account action, so a new action fails type
  // checking until it is handled here.
  const actions: Record<AccountAction, () => void> = {
    notifications() {
      // Opening the notifications also turns off the sign of new ones in the sidebar.
      setNews(false);
      showToast('暂无新通知', 'info');
    },
    settings: () => showToast(`当前为 ${accountName} 的示例账号`, 'success'),
    logout: () => showToast('这是本地预览，不影响登录状态', 'success'),
  };

  // The key on `RecordDetail` gives each record its own instance, so the state of one record is
  // not carried over to the next. Edits to the design summary are therefore lost when another
  // record is opened. The list, in contrast, is hidden with classes and stays mounted, which
  // preserves its filter while it is collapsed.
  return (
    <main
      aria-label="完整时间轴与单列纪要预览"
      lang="zh-CN"
      className="flex h-dvh min-h-0 overflow-hidden"
    >
      <aside aria-label="应用菜单" className="flex shrink-0 max-md:hidden">
        <SidebarPanel
          selectedPath={appRoutes.timeline}
          onNavigate={navigate}
          collapsed={isSidebarCollapsed}
          onToggle={() => setSidebarCollapsed(!isSidebarCollapsed)}
          account={{ name: accountName }}
          growth={{ level: 3, progress: 36 }}
          hasNotifications={hasNews}
          impersonating={isImpersonating}
          onExitImpersonation={() => setImpersonating(false)}
          onAction={(action) => actions[action]()}
        />
      </aside>
      <aside
        aria-label="时间轴记录列表"
        className={cn(
          'flex w-80 shrink-0 flex-col gap-3 overflow-y-auto border-r border-line bg-bg p-4 max-lg:w-full',
          isListCollapsed && 'lg:hidden',
          !isListShown && 'max-lg:hidden',
        )}
      >
        <RecordList
          records={records}
          selectedId={selectedId}
          onOpen={open}
          onDelete={remove}
          onCollapse={() => {
            // One button serves both layouts: the first flag hides the list on wide screens, and
            // the second returns to the record on narrow ones.
            setListCollapsed(true);
            setListShown(false);
          }}
        />
      </aside>
      {isListCollapsed && (
        <div className="border-r border-line p-2 max-lg:hidden">
          <Button
            variant="ghost"
            size="icon-sm"
            tooltip
            aria-label="展开时间轴列表"
            onClick={() => setListCollapsed(false)}
          >
            <PanelLeftOpenIcon size={16} />
          </Button>
        </div>
      )}
      <section
        aria-label="纪要详情"
        className={cn('min-w-0 flex-1 overflow-y-auto', isListShown && 'max-lg:hidden')}
      >
        <div className="sticky top-0 z-10 flex flex-wrap items-center gap-2 border-b border-line bg-bg px-4 py-2 text-xs text-muted">
          <Button
            variant="ghost"
            size="sm"
            className="lg:hidden"
            onClick={() => setListShown(!isListShown)}
          >
            时间轴
          </Button>
          <span className="min-w-0 truncate">单列预览 · 示例数据</span>
          <Button variant="ghost" size="sm" className="ml-auto" onClick={onBack}>
            返回卡片总览
          </Button>
        </div>
        <div className="mx-auto max-w-4xl px-(--vl-ui2-gutter) py-6">
          {record ? (
            <RecordDetail
              key={record.id}
              record={record}
              tab={tab}
              onTab={setTab}
              isFavourite={favourites.includes(record.id)}
              onFavourite={() => toggleFavourite(record.id)}
            />
          ) : (
            <p className="py-16 text-center text-muted">示例记录已清空，刷新页面可恢复。</p>
          )}
        </div>
      </section>
    </main>
  );
}
