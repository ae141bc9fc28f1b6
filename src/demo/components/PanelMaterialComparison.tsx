/*
 * Places one sample panel in five materials over the same drawn scene, side by side, with a
 * caption for each. The table of materials drives the loop, and each value reaches the panel as a
 * data attribute for the style sheet to select on. One shared state value sets the backdrop on all
 * the stages at once, so the materials are always compared under equal conditions.
 */
import { useState } from 'react';
import { SegmentedTabs } from '#ui/form/SegmentedTabs.tsx';
import { ProgressChart } from '../chart/ProgressChart.tsx';
import './panelMaterials.css';

/**
 * Value is the React key and ends up in data-material; label and description are only caption
 * text. The opacity figures in the descriptions are therefore not linked to the styles, and a
 * change to one has to be repeated in the other by hand.
 */
const panelMaterials = [
  {
    value: 'solid',
    label: '纯白 · 默认',
    description: '实底 panel：读数在哪一格都一样清楚，背景怎么变面板都不变。',
  },
  {
    value: 'ambient',
    label: 'A 氛围实底',
    description: '不透明底 + 品牌色光晕：有氛围，但不采样背后，读数区对比恒定。',
  },
  {
    value: 'glass',
    label: 'B 厚玻璃',
    description: '半透 + 大模糊，最透处 0.68：背后深色卡片和色块会透进读数区，不采用。',
  },
  {
    value: 'glass-floor',
    label: 'B+ 厚玻璃 · 保底对比',
    description:
      '与 B 相同的模糊和绿调，最透处提到 0.8：背后再深，读数也不发暗。浮层的玻璃材质用它。',
  },
  {
    value: 'header',
    label: 'C 局部玻璃',
    description: '只有标题与 Tab 采样背景，正文实底：保留透感，读数不受影响。',
  },
];

type Backdrop = 'busy' | 'quiet';

/**
 * Typing value as Backdrop limits the options to the names the state accepts, so a misspelt option
 * fails to compile.
 */
const backdrops: { value: Backdrop; label: string }[] = [
  { value: 'busy', label: '复杂背景' },
  { value: 'quiet', label: '纯净背景' },
];

/**
 * Purely decorative, so aria-hidden keeps it from assistive technology. It takes no props, which
 * makes it the same behind each panel. The spans carry offsets but no position class, so the
 * offsets depend on vl-demo-scene to position them.
 */
const Scene = () => (
  <div className="vl-demo-scene" aria-hidden>
    <span className="-top-8 left-6 size-36 rounded-full bg-accent/60" />
    <span className="right-4 bottom-6 grid w-40 gap-2 rounded-lg bg-black p-4">
      <i className="h-2 w-full rounded-full bg-white/70" />
      <i className="h-2 w-2/3 rounded-full bg-white/70" />
      <i className="h-2 w-4/5 rounded-full bg-white/70" />
    </span>
    <span className="bottom-6 left-8 grid w-40 gap-2.5">
      <i className="h-1.5 w-full bg-ink/60" />
      <i className="h-1.5 w-5/6 bg-ink/60" />
      <i className="h-1.5 w-full bg-ink/60" />
      <i className="h-1.5 w-1/2 bg-ink/60" />
    </span>
  </div>
);

/**
 * Content and figures are fixed, so material is the only thing that differs between two panels. It
 * is a plain string, and the compiler will not notice a name that has no style. The two tab-like
 * words are simple spans and do not react to clicks.
 */
const SamplePanel = ({ material }: { material: string }) => (
  <div className="vl-demo-panel" data-material={material}>
    <div className="grid gap-3 px-5 pt-4">
      <p className="flex items-center justify-between font-semibold">
        本周用量
        <span className="rounded-full bg-accent-soft px-2 py-0.5 text-xs font-medium text-accent">
          专业版
        </span>
      </p>
      <p className="flex gap-4 text-xs">
        <span className="border-b-2 border-accent pb-2 font-medium">录音</span>
        <span className="pb-2 text-muted">助手</span>
      </p>
    </div>
    <div className="grid gap-4 border-t border-line px-5 py-4">
      <div className="flex items-center gap-4">
        <ProgressChart value={68} label="录音时长" size="sm" />
        <p>
          <b className="text-3xl font-semibold tabular-nums">20.4</b> 小时
        </p>
      </div>
      <div className="flex items-end justify-between">
        纪要
        <ProgressChart value={42} label="纪要" shape="capsule" tone="blue" size="sm" />
      </div>
      <p className="text-xs text-muted">每周一零点重新计算</p>
    </div>
  </div>
);

/** Shows the same panel in five materials, each above the same background. */
export function PanelMaterialComparison() {
  // Starts with the busy backdrop, where differences between see-through materials show most.
  const [backdrop, setBackdrop] = useState<Backdrop>('busy');
  return (
    <div className="grid gap-6" lang="zh-CN">
      <header className="flex flex-wrap items-end justify-between gap-4">
        <div>
          <h3 className="text-base font-semibold">面板材质对比</h3>
          <p className="text-muted">
            同一块面板放在同一张背景上：背后左浅右深，模拟面板压在深色卡片上的真实位置。
          </p>
        </div>
        <SegmentedTabs label="背景" value={backdrop} onChange={setBackdrop} tabs={backdrops} />
      </header>
      <div className="grid grid-cols-1 gap-6 lg:grid-cols-2">
        {panelMaterials.map(({ value, label, description }) => (
          <figure key={value} className="grid min-w-0 gap-3">
            <div className="vl-demo-stage" data-backdrop={backdrop}>
              <Scene />
              <SamplePanel material={value} />
            </div>
            <figcaption>
              <b className="font-medium text-accent">{label}</b>
              <p className="text-muted">{description}</p>
            </figcaption>
          </figure>
        ))}
      </div>
    </div>
  );
}
