/*
 * Lists the components that have versions and compares the preview of each with the one used on
 * the pages. Tabs above the list switch the channel through `useComponentChannel`. The cards don't
 * depend on that choice: they are built from `componentVersions` alone and look the same in both
 * channels.
 */
import { cn } from '#ui/base/cn.ts';
import { SegmentedTabs } from '#ui/form/SegmentedTabs.tsx';
import type { ComponentChannel } from '#ui/versions/componentChannel.ts';
import { componentVersions, type ComponentVersions } from '#ui/versions/componentVersions.ts';
import { useComponentChannel } from './componentChannel.tsx';
import { DemoSection } from './DemoSection.tsx';

const channels: { value: ComponentChannel; label: string }[] = [
  { value: 'preview', label: '预览版' },
  { value: 'stable', label: '页面版' },
];

/**
 * Without a `preview`, the stable version takes its place, so the card counts as in step.
 */
function VersionCard({ title, stable, preview = stable, changes }: ComponentVersions) {
  // With stable 2 and preview 3, the badge shows "v3 预览 · 页面 v2" in the warning colour.
  const pending = preview > stable;
  // Finds the note for the preview version, which is the stable one if no preview is set. Without
  // a matching entry, the card has no note.
  const change = changes.find(({ version }) => version === preview);
  return (
    <article className="vl-card p-4">
      <div className="flex flex-wrap items-center justify-between gap-2">
        <h3 className="font-medium">{title}</h3>
        <span
          className={cn(
            'rounded-full px-2.5 py-0.5 text-xs',
            pending ? 'bg-warn/10 text-warn' : 'bg-accent-soft text-accent',
          )}
        >
          {pending ? `v${preview} 预览 · 页面 v${stable}` : `v${stable} · 页面已同步`}
        </span>
      </div>
      {change && (
        <p className="mt-1 text-muted">
          {change.date} · {change.note}
        </p>
      )}
    </article>
  );
}

/**
 * The keys of `componentVersions` serve only as React keys; the visible name is the `title` of
 * each entry.
 */
export function ComponentVersionsSection() {
  const [channel, setChannel] = useComponentChannel();
  return (
    <DemoSection id="versions" hint="预览版只在 demo 生效；页面同步后两者同号。">
      <SegmentedTabs
        label="组件版本"
        value={channel}
        onChange={setChannel}
        tabs={channels}
        className="w-60"
      />
      <div className="grid gap-3 md:grid-cols-2" lang="zh-CN">
        {Object.entries(componentVersions).map(([key, versions]) => (
          <VersionCard key={key} {...versions} />
        ))}
      </div>
    </DemoSection>
  );
}
