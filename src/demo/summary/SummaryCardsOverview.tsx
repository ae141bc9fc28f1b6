import { type ReactNode, useMemo, useRef, useState } from 'react';
import { Link, useSearchParams } from 'react-router';
import { QuotePosterSheet } from '#features/sharing/QuotePosterSheet.tsx';
import { QuotePosterContext } from '#features/summary/card/contexts.ts';
import { SummaryColumns } from '#features/summary/card/SummaryColumns.tsx';
import { SummarySectionView } from '#features/summary/card/SummarySectionView.tsx';
import { LiveSummaryBlocks } from '#features/summary/liveView/LiveSummaryBlocks.tsx';
import type { ChangeTaskStatus } from '#features/summary/sections/TodoSection.tsx';
import { getPublicSiteOrigin } from '#hosts/facts.ts';
import { appRoutes } from '#routing/paths.ts';
import { useTranslation } from '#i18n/texts.ts';
import { SegmentedTabs } from '#ui/form/SegmentedTabs.tsx';
import { SelectField } from '#ui/form/SelectField.tsx';
import { useChosenInView } from '#ui/list/useChosenInView.ts';
import { CausalEvidenceDemo } from './CausalEvidenceDemo.tsx';
import { TemplateEditingDemo } from './editing/TemplateEditingDemo.tsx';
import { ExportMenu } from './ExportMenu.tsx';
import { LongContentDemo } from './long/LongContentDemo.tsx';
import { LongEvidenceDemo } from './LongEvidenceDemo.tsx';
import { finalSections, mentionSectionFor, mindmapSections } from './samples/finalSections.ts';
import { liveSummaryFor } from './samples/liveSummary.ts';
import { firstName, type SampleName, sampleNames } from './samples/speaker.ts';
import { TimelineReadingDemo } from './reading/TimelineReadingDemo.tsx';
import { ShareViewerDemo } from './share/ShareViewerDemo.tsx';
import { exportTitles, type SummaryView, viewNamed } from './summaryView.ts';
import { type ExportedView, useSummaryExport } from './useSummaryExport.ts';

const doNothing = () => {};

/** Shows all kinds of summary cards and all export formats. Changes are lost when the page is closed. */
export function SummaryCardsOverview() {
  const { t } = useTranslation();
  const [query] = useSearchParams();
  const [view, setView] = useState(() => viewNamed(query.get('view')));
  const [name, setName] = useState<SampleName>(firstName);
  const [sections, setSections] = useState(finalSections);
  const [quote, setQuote] = useState('');
  const area = useRef<HTMLDivElement>(null);
  const tabRow = useChosenInView<HTMLDivElement>(view);

  const live = useMemo(() => liveSummaryFor(name), [name]);
  const final = useMemo(() => {
    const mention = mentionSectionFor(name);
    return sections.map((section) => (section.id === mention.id ? mention : section));
  }, [sections, name]);

  const title = exportTitles[view];
  const contents: Partial<Record<SummaryView, Omit<ExportedView, 'title'>>> = {
    live: { blocks: live.blocks },
    final: { sections: final },
    mindmap: { sections: mindmapSections.toReversed() },
  };
  const { busy, start } = useSummaryExport(area, title ? { title, ...contents[view] } : undefined);

  const changeTask: ChangeTaskStatus = (sectionId, taskId, status) =>
    setSections((before) =>
      before.map((section) =>
        section.id === sectionId && section.kind === 'todo'
          ? {
              ...section,
              tasks: section.tasks.map((task) => (task.id === taskId ? { ...task, status } : task)),
            }
          : section,
      ),
    );

  const back = () => setView('live');
  if (view === 'editing') return <TemplateEditingDemo onBack={back} />;
  if (view === 'long') return <LongContentDemo onBack={back} />;
  if (view === 'reading') return <TimelineReadingDemo onBack={back} />;
  if (view === 'share') {
    const document = { document_id: 'demo-share', revision: 1, title: '', language: '' };
    return <ShareViewerDemo onBack={back} document={{ ...document, sections: [...sections] }} />;
  }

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

  function content(): ReactNode {
    if (view === 'mindmap') {
      return (
        <>
          <p lang="zh-CN" className="text-xs text-muted">
            同型 ProtoJSON → 真实 mapper → 正式导图组件。title 是标题，content 是正文，children
            才是下一层；换行不会自动变成子节点。
          </p>
          {mindmapSections.toReversed().map((section, index) => (
            <SummarySectionView key={section.id} section={section} index={index} />
          ))}
        </>
      );
    }
    if (view === 'final') {
      return (
        <QuotePosterContext value={setQuote}>
          <SummaryColumns
            layout="single"
            sections={final}
            renderSection={(section, index) => (
              <>
                <p className="mb-1 text-xs text-muted">{`${index + 1}. ${section.kind}`}</p>
                <SummarySectionView
                  section={section}
                  index={index}
                  onTaskStatusChange={changeTask}
                />
              </>
            )}
          />
        </QuotePosterContext>
      );
    }
    return (
      <>
        <LongEvidenceDemo />
        <LiveSummaryBlocks
          blocks={live.blocks}
          markdown={live.markdown}
          onJumpToSegment={doNothing}
        />
      </>
    );
  }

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
        {content()}
      </div>
      <QuotePosterSheet
        open={quote !== ''}
        onClose={() => setQuote('')}
        momentId={0}
        title="纪要卡片总览"
        quote={quote}
        presetShareUrl={`${getPublicSiteOrigin()}/s/demo`}
      />
    </main>
  );
}
