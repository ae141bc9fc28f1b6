/*
 * Builds an interactive home page from sample data. `HomeLookDemo` owns the shared state
 * (background, data state, open sheet, audio source, to-dos), derives what each card receives from
 * it on every render, and hands the cards to `DemoRecordWorkspace`. The cards hold no copy of that
 * state: they report clicks through callbacks, and most of them simply ask for a sheet by its
 * title. One `DemoSheet` at the end serves all these requests, so a title is at once the heading,
 * the sign that the sheet is open and the key to its content.
 */
import { useState } from 'react';
import type { Todo } from '#features/personal/todos/todo.ts';
import { TodoList } from '#features/personal/todos/TodoList.tsx';
import { ActivityHeatmapCard } from '#features/profilePage/activity/ActivityHeatmapCard.tsx';
import { type WeeklyReview, weeklyReview } from '#features/profilePage/activity/weeklyReview.ts';
import { dateOfIsoDayKey } from '#i18n/isoDayKey.ts';
import type { Moment } from '#models/moments/moment.ts';
import { Button } from '#ui/base/Button.tsx';
import { EmptyState } from '#ui/common/EmptyState.tsx';
import { GlassIconButton } from '#ui/common/GlassIconButton.tsx';
import { SegmentedTabs } from '#ui/form/SegmentedTabs.tsx';
import { GlassSurface } from '#ui/glass/GlassSurface.tsx';
import { ChevronDownIcon, MenuIcon, MicIcon, SettingsIcon } from '#ui/icons/icons.ts';
import { useSkinContext } from '#ui/palette/skinContext.ts';
import { Skeleton } from '#ui/status/Skeleton.tsx';
import { useToast } from '#ui/toast/useToast.ts';
import { WeeklyReviewCard } from '../weeklyReview/WeeklyReviewCard.tsx';
import { buildHomeDemoData } from './buildHomeDemoData.ts';
import { DemoRecordControl } from './DemoRecordControl.tsx';
import { DemoRecordWorkspace } from './DemoRecordWorkspace.tsx';
import { DemoSheet, type DemoSource, settingsTitle, sourceLabels } from './DemoSheet.tsx';
import './home.css';

/**
 * Each `value` ends up in a `data-look` attribute, on the swatch and on the root of the demo. The
 * initial state `native` must stay in this list, or no button would appear pressed at first.
 */
const homeDemoLooks = [
  { value: 'native', title: '当前项目', description: '现有背景 · 绿蓝渐变' },
  { value: 'mint', title: '薄荷微光', description: '浅薄荷绿 · 轻柔透光' },
  { value: 'mist', title: '雾灰映绿', description: '冷灰留白 · 边缘映绿' },
  { value: 'forest', title: '林间光影', description: '自然绿 · 叶影透光' },
  { value: 'paper', title: '绿意纸笺', description: '鼠尾草绿 · 温润纸感' },
  { value: 'porcelain', title: '白瓷留白', description: '纯白与绿 · 清晰克制' },
];

/**
 * `no-recent` uses the same data as `ready` and only leaves out the card with recent moments.
 * `loading` also keeps the data, but tells the cards to show placeholders.
 */
type DataState = 'ready' | 'empty' | 'loading' | 'no-recent';
const dataStates: { value: DataState; label: string }[] = [
  { value: 'ready', label: '有记录' },
  { value: 'empty', label: '空状态' },
  { value: 'loading', label: '加载中' },
  { value: 'no-recent', label: '无最近 (移动端)' },
];

/**
 * The `map` adds the fields that are the same for both to-dos. The ids must differ from each
 * other.
 */
const sampleTodos: Todo[] = [
  { todo_id: 'daily-step', title: '晚饭后走三十分钟' },
  { todo_id: 'weekly-spending', title: '整理这周的开销' },
].map((todo) => ({ ...todo, status: 'pending', origin: 'user_created', etag: 'demo' }));

/**
 * Without a `timeZone` option, both formatters use the time zone of the device. The sample moments
 * start at local midnight, so another zone could show the neighbouring day.
 */
const longDay = new Intl.DateTimeFormat('zh-CN', {
  month: 'long',
  day: 'numeric',
  weekday: 'long',
});
const shortDay = new Intl.DateTimeFormat('zh-CN', { month: 'numeric', day: 'numeric' });

interface LookChoiceProps {
  look: string;
  onChoose: (look: string) => void;
}

/**
 * `aria-pressed` tells screen readers which look is chosen and also switches the border colour
 * through the `aria-pressed:` class, so the two cannot disagree.
 */
const LookChoice = ({ look, onChoose }: LookChoiceProps) => (
  <fieldset>
    <legend className="mb-2 text-sm font-medium">绿色方向预览</legend>
    <div className="grid grid-cols-2 gap-2 sm:grid-cols-3 xl:grid-cols-6">
      {homeDemoLooks.map(({ value, title, description }) => (
        <button
          key={value}
          type="button"
          aria-pressed={value === look}
          className="grid gap-1 rounded-md border border-line bg-panel p-2 text-left text-sm transition-colors hover:border-line-strong aria-pressed:border-accent"
          onClick={() => onChoose(value)}
        >
          <span className="vl-demo-look__swatch" data-look={value} />
          <span className="font-medium">{title}</span>
          <span className="text-xs text-muted">{description}</span>
        </button>
      ))}
    </div>
  </fieldset>
);

/**
 * The argument is the title of the sheet to open, not an id. `settingsTitle` leads to the source
 * tabs, and other titles lead to a text field.
 */
interface OpensSheet {
  onOpen: (title: string) => void;
}

/**
 * Simulates recording with a local flag and never opens the microphone. The chosen source comes
 * from the parent because the sheet, which is rendered elsewhere, changes it and the toolbar here
 * shows its label.
 */
function Capture({ source, onOpen }: OpensSheet & { source: DemoSource }) {
  const showToast = useToast();
  const [recording, setRecording] = useState(false);
  function toggle() {
    setRecording(!recording);
    // `recording` still has the value from this render, even after `setRecording`. The toast
    // therefore appears when a recording ends, not when one starts.
    if (recording) showToast('录音演示已结束', 'success');
  }
  return (
    <DemoRecordControl
      label={recording ? '正在记录 · 演示状态' : '点按开始录音，记录此刻'}
      actionLabel={recording ? '结束录音演示' : '开始录音演示'}
      onRecord={toggle}
      settings={
        <GlassIconButton
          aria-label="录音设置演示"
          className="vl-reach absolute top-3 right-3 grid size-9 place-items-center rounded-full text-accent"
          onClick={() => onOpen(settingsTitle)}
        >
          <MicIcon size={17} />
          <SettingsIcon size={10} className="absolute right-1.5 bottom-1.5" />
        </GlassIconButton>
      }
      toolbar={
        <GlassSurface
          shape="capsule"
          refraction={false}
          as="fieldset"
          aria-label="记录方式演示"
          className="flex max-w-full flex-wrap gap-1 p-1"
        >
          <Button variant="ghost" size="sm" onClick={() => onOpen(settingsTitle)}>
            <MicIcon size={15} />
            {sourceLabels[source]}
            <ChevronDownIcon size={13} />
          </Button>
          <Button variant="ghost" size="sm" onClick={() => onOpen('添加内容')}>
            <MenuIcon size={15} />
            更多
            <ChevronDownIcon size={13} />
          </Button>
        </GlassSurface>
      }
    />
  );
}

interface CardHeadProps extends OpensSheet {
  title: string;
  /**
   * Leave this out to show no number. A count of 0 would still be shown, because the header
   * compares with `undefined`.
   */
  count?: number;
  /** The title of the sheet that the "Show all" button opens. */
  all: string;
}

const CardHead = ({ title, count, all, onOpen }: CardHeadProps) => (
  <header className="flex items-center justify-between gap-2">
    <h3 className="font-semibold">
      {title} {count !== undefined && <small className="font-normal text-muted">{count}</small>}
    </h3>
    <Button variant="ghost" size="sm" onClick={() => onOpen(all)}>
      查看全部 →
    </Button>
  </header>
);

interface RecentProps extends OpensSheet {
  moments: Moment[];
  loading: boolean;
}

/**
 * Shows exactly one of three bodies: placeholders while loading, a hint when there are no moments,
 * or the list. `loading` is tested first, so moments that are already present stay hidden until it
 * ends. The list asserts that `created_at` is set, which `buildHomeDemoData` ensures for its
 * moments.
 */
const Recent = ({ moments, loading, onOpen }: RecentProps) => (
  <section aria-label="最近记录演示" className="vl-card grid content-start gap-3 p-4">
    <CardHead title="最近" all="全部记录" onOpen={onOpen} />
    {loading && [0, 1, 2].map((row) => <Skeleton key={row} className="h-10" />)}
    {!loading && moments.length === 0 && (
      <EmptyState compact title="还没有记录" hint="记录一次对话，让想法留在这里。" />
    )}
    {!loading && moments.length > 0 && (
      <ol className="-mx-2">
        {moments.map(({ id, title, summary, created_at }) => (
          <li key={id}>
            <button
              type="button"
              className="flex w-full gap-3 rounded-md px-2 py-2 text-left hover:bg-ink/5"
              onClick={() => onOpen(title)}
            >
              <time className="w-10 shrink-0 text-muted tabular-nums" dateTime={created_at}>
                {shortDay.format(new Date(created_at!))}
              </time>
              <span className="grid min-w-0">
                <span className="truncate font-medium">{title}</span>
                <span className="truncate text-muted">{summary}</span>
              </span>
            </button>
          </li>
        ))}
      </ol>
    )}
  </section>
);

/**
 * Takes the date from the last day of the review, so `review.days` must contain at least one day
 * even when the heatmap has none. The number of moments is left out in the empty state.
 */
const Greeting = ({ review, isEmpty }: { review: WeeklyReview; isEmpty: boolean }) => (
  <div>
    <h3 className="text-2xl font-semibold">下午好，予安</h3>
    <p className="text-muted">
      {longDay.format(dateOfIsoDayKey(review.days.at(-1)!.day))}
      {!isEmpty && ` · 近 7 天已记录 ${review.moments} 条`}
    </p>
  </div>
);

/** Shows the home page with sample data, in several states and on several backgrounds. */
export function HomeLookDemo() {
  const { skinId, appearance } = useSkinContext();
  // React calls the function itself, without arguments, to get the initial state. The sample data
  // thus covers the default 160 days and stays the same across renders; `buildHomeDemoData()` in
  // its place would build new data on each render.
  const [data] = useState(buildHomeDemoData);
  // The picker shows only for the default skin in light appearance. Hiding it does not reset the
  // choice: the root keeps its `data-look` value.
  const [look, setLook] = useState('native');
  const [state, setState] = useState<DataState>('ready');
  // Holds the title of the open sheet. Clicking a moment stores that moment's title, and the sheet
  // then finds the summary by comparing titles, so sample titles should be unique: `find` takes
  // the first match. A title that belongs to no moment gives an empty field.
  const [sheet, openSheet] = useState('');
  const [source, setSource] = useState<DemoSource>('microphone');
  const [todos, setTodos] = useState(sampleTodos);

  const isEmpty = state === 'empty';
  const loading = state === 'loading';
  // Copies the heatmap instead of clearing its days in place, because `data` must still be
  // complete when the reader returns to another state.
  const heatmap = isEmpty ? { ...data.heatmap, days: [] } : data.heatmap;
  const moments = isEmpty ? [] : data.moments;
  // Computed from the filtered values, not from `data`, so that the greeting and the weekly card
  // agree with the chosen state.
  const review = weeklyReview(heatmap, moments);
  const showsTodos = !isEmpty && !loading && todos.length > 0;
  return (
    <div className="vl-demo-look grid min-w-0 grid-cols-1 gap-6" data-look={look} lang="zh-CN">
      {skinId === 'default' && appearance === 'light' && (
        <LookChoice look={look} onChoose={setLook} />
      )}
      <div className="flex flex-wrap items-center justify-between gap-3">
        <h3 className="text-base font-semibold">首页</h3>
        <SegmentedTabs
          label="数据状态"
          sizing="content"
          className="max-w-full"
          value={state}
          onChange={setState}
          tabs={dataStates}
        />
      </div>
      <Greeting review={review} isEmpty={isEmpty} />
      <DemoRecordWorkspace
        capture={<Capture source={source} onOpen={openSheet} />}
        todos={
          showsTodos && (
            <section aria-label="近期待办演示" className="vl-card p-4">
              <CardHead title="近期待办" count={todos.length} all="全部待办" onOpen={openSheet} />
              <TodoList
                compact
                items={todos}
                busyIds={[]}
                onStatus={(done) => setTodos(todos.filter((todo) => todo !== done))}
              />
            </section>
          )
        }
        review={<WeeklyReviewCard review={review} loading={loading} />}
        activity={
          <div className="vl-card p-4">
            {loading ? (
              <Skeleton className="h-36 rounded-lg" />
            ) : (
              <ActivityHeatmapCard
                days={heatmap.days}
                onSelectDay={(day) => openSheet(`${day} 的记录`)}
              />
            )}
          </div>
        }
        recent={
          state !== 'no-recent' && <Recent moments={moments} loading={loading} onOpen={openSheet} />
        }
      />
      <p className="text-xs text-muted">交互演示 · 示例数据，不启用麦克风或保存真实记录</p>
      <DemoSheet
        title={sheet}
        text={data.moments.find(({ title }) => title === sheet)?.summary ?? ''}
        source={source}
        onSource={setSource}
        onClose={() => openSheet('')}
      />
    </div>
  );
}
