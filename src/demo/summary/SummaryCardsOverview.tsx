/*
 * Switches between the views of the demo and keeps the state they share: the chosen view, the
 * speaker's name and the final sections with their task status. Three views are drawn here and can
 * be exported; the other four replace the whole page and come back through `back`. The samples are
 * derived from the name, and the same derived data goes both to the cards and to the export hook,
 * so that the two agree.
 */
import { useMemo, useRef, useState } from 'react';
import { Link, useSearchParams } from 'react-router';
import { LiveSummaryBlocks } from '#features/summary/liveView/LiveSummaryBlocks.tsx';
import type { ChangeTaskStatus } from '#features/summary/sections/TodoSection.tsx';
import { useTranslation } from '#i18n/texts.ts';
import type { SummarySection } from '#models/summary/records.ts';
import { appRoutes } from '#routing/paths.ts';
import { SegmentedTabs } from '#ui/form/SegmentedTabs.tsx';
import { SelectField } from '#ui/form/SelectField.tsx';
import { useChosenInView } from '#ui/list/useChosenInView.ts';
import { CausalEvidenceDemo } from './CausalEvidenceDemo.tsx';
import { TemplateEditingDemo } from './editing/TemplateEditingDemo.tsx';
import { ExportMenu } from './ExportMenu.tsx';
import { FinalCards } from './FinalCards.tsx';
import { LongContentDemo } from './long/LongContentDemo.tsx';
import { LongEvidenceDemo } from './LongEvidenceDemo.tsx';
import { MindmapCards } from './MindmapCards.tsx';
import { TimelineReadingDemo } from './reading/TimelineReadingDemo.tsx';
import { finalSections, mentionSectionFor, mindmapSections } from './samples/finalSections.ts';
import { liveSummaryFor } from './samples/liveSummary.ts';
import { firstName, type SampleName, sampleNames } from './samples/speaker.ts';
import { ShareViewerDemo } from './share/ShareViewerDemo.tsx';
import { type ExportedView, useSummaryExport } from './useSummaryExport.ts';

/** The views of the page with the summary cards. */
const summaryViews = ['live', 'final', 'mindmap', 'reading', 'editing', 'long', 'share'] as const;

type SummaryView = (typeof summaryViews)[number];

/**
 * A missing or unknown name falls back to 'live', so a mistyped query still shows a page.
 */
const viewNamed = (name: string | null): SummaryView =>
  summaryViews.find((view) => view === name) ?? 'live';

/**
 * The live sample blocks have no list of transcript lines to move to, so their jumps end here.
 */
const doNothing = () => {};

/**
 * Returns a new array for the state and leaves the old one unchanged. The rest parameter takes its
 * types from `ChangeTaskStatus`, so a change to that signature shows up here as a type error.
 */
const withTaskStatus = (
  sections: readonly SummarySection[],
  ...[sectionId, taskId, status]: Parameters<ChangeTaskStatus>
): SummarySection[] =>
  sections.map((section) => {
    // Besides skipping other sections, the check on the kind tells TypeScript that `tasks` exists
    // below.
    if (section.id !== sectionId || section.kind !== 'todo') return section;
    const tasks = section.tasks.map((task) => (task.id === taskId ? { ...task, status } : task));
    return { ...section, tasks };
  });

/** Shows all kinds of summary cards and all export formats. Changes are lost when the page is closed. */
export function SummaryCardsOverview() {
  const { t } = useTranslation();
  const [query] = useSearchParams();
  // The query is read for the first render only. Later tab changes stay in this state and don't
  // alter the address.
  const [view, setView] = useState(() => viewNamed(query.get('view')));
  const [name, setName] = useState<SampleName>(firstName);
  const [sections, setSections] = useState(finalSections);
  const area = useRef<HTMLDivElement>(null);
  const tabRow = useChosenInView<HTMLDivElement>(view);

  const live = useMemo(() => liveSummaryFor(name), [name]);
  // Swaps in the mention section for the current name at each change, while `sections` keeps its
  // own entry. The state thus holds only the task changes, and a change of name can't undo them.
  const final = useMemo(() => {
    const mention = mentionSectionFor(name);
    return sections.map((section) => (section.id === mention.id ? mention : section));
  }, [sections, name]);

  // Views without an entry give the hook undefined. They also return before the export menu is
  // drawn.
  const exportedViews: Partial<Record<SummaryView, ExportedView>> = {
    live: { title: '会中纪要', blocks: live.blocks },
    final: { title: '会后总结', sections: final },
    mindmap: { title: '多层导图', sections: mindmapSections },
  };
  // The hook receives the ref of the element around the cards. The causal demo is drawn outside
  // that element.
  const { busy, start } = useSummaryExport(area, exportedViews[view]);

  // Works on the latest state rather than on the sections of this render, so two quick changes are
  // both kept.
  const changeTask: ChangeTaskStatus = (...change) =>
    setSections((before) => withTaskStatus(before, ...change));

  const back = () => setView('live');
  // These returns have to stay below all hooks, because React needs the same hooks in the same
  // order when the view changes. Going back leads to 'live', whichever view was open before.
  if (view === 'editing') return <TemplateEditingDemo onBack={back} />;
  if (view === 'long') return <LongContentDemo onBack={back} />;
  if (view === 'reading') return <TimelineReadingDemo onBack={back} />;
  if (view === 'share') {
    // Uses the stored sections, so ticked tasks carry over to the share view. The spread makes a
    // new array, because the state may be typed as readonly.
    const document = { document_id: 'demo-share', revision: 1, title: '', language: '' };
    return <ShareViewerDemo onBack={back} document={{ ...document, sections: [...sections] }} />;
  }

  // Also locks the name field, so the cards keep one name while an export runs.
  const isBusy = busy !== undefined;
  const tabs: { value: SummaryView; label: string; disabled?: boolean }[] = [
    { value: 'editing', label: t('ui2.summaryTemplateEditing.title') },
    { value: 'share', label: '分享观看页' },
    { value: 'long', label: '长内容' },
    { value: 'reading', label: '单列阅读', disabled: isBusy },
    { value: 'live', label: '会中纪要 · 7 类', disabled: isBusy },
    { value: 'final', label: '会后总结 · 18 类', disabled: isBusy },
    { value: 'mindmap', label: '多层导图', disabled: isBusy },
  ];

  // The causal demo has the view as its key, so going from 'live' to 'final' mounts it anew and
  // drops the highlighted line.
  return (
    <main className="mx-auto grid max-w-3xl grid-cols-1 gap-8 px-(--vl-ui2-gutter) py-8 sm:px-(--vl-ui2-page)">
      <header lang="zh-CN" className="grid gap-2">
        <Link
          to={appRoutes.componentsDemo}
          className="vl-reach w-fit text-sm text-muted hover:text-ink"
        >
          ← 组件总览
        </Link>
        <h1 className="text-3xl font-semibold">纪要卡片总览</h1>
        <p className="text-sm text-pretty text-muted">
          演示数据可交互，行动项支持反复勾选查看动效，重要原话可点分享打开金句海报；刷新恢复，不会提交后端。
        </p>
      </header>
      <div ref={tabRow} className="-mx-(--vl-ui2-gutter) overflow-x-auto px-(--vl-ui2-gutter)">
        <SegmentedTabs
          label="纪要阶段"
          sizing="content"
          className="min-w-max"
          value={view}
          tabs={tabs}
          onChange={setView}
        />
      </div>
      <section lang="zh-CN" className="vl-card grid grid-cols-1 gap-4 p-4">
        <div className="flex flex-wrap items-end gap-x-6 gap-y-2">
          <SelectField
            label="模拟身份改绑"
            value={name}
            disabled={isBusy}
            options={sampleNames.map((each) => ({ value: each, label: each }))}
            onChange={setName}
          />
          <p>
            转写说话人：<b>{name}</b>
          </p>
        </div>
        <p className="text-xs text-muted">
          切换后已有引用立即更新；普通同名文字保持原样。刷新恢复演示初值。
        </p>
        <ExportMenu busy={busy} onStart={start} />
      </section>
      {view !== 'mindmap' && <CausalEvidenceDemo key={view} isLive={view === 'live'} />}
      <div ref={area} className="grid grid-cols-1 gap-8">
        {view === 'mindmap' && <MindmapCards sections={mindmapSections} />}
        {view === 'final' && <FinalCards sections={final} onTaskStatusChange={changeTask} />}
        {view === 'live' && (
          <>
            <LongEvidenceDemo />
            <LiveSummaryBlocks
              blocks={live.blocks}
              markdown={live.markdown}
              onJumpToSegment={doNothing}
            />
          </>
        )}
      </div>
    </main>
  );
}
