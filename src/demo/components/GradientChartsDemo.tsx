/*
 * Lets the user set one percentage and shows it in progress charts of several shapes. The slider
 * and the preset buttons write the same state, and the charts, the output and the panel headers
 * read it. The sample lists below are rendered once for each of the two panels, so 5 + 3 samples
 * give 16 charts. Adding a sample therefore adds a chart to both panels.
 */
import { useState } from 'react';
import { Button } from '#ui/base/Button.tsx';
import { Range } from '#ui/common/Range.tsx';
import type { ResolvedAppearance } from '#ui/palette/skinContext.ts';
import { ProgressChart, type ProgressChartShape } from '../chart/ProgressChart.tsx';
import { DemoSection } from './DemoSection.tsx';

interface ChartSample {
  /**
   * Also the React key of the sample, so a shape may appear only once within a list.
   */
  shape: ProgressChartShape;
  tone: string;
  /**
   * Used twice: as the visible caption and as the label passed to the chart.
   */
  label: string;
  hint: string;
}

/**
 * The upper group of each panel, drawn as figures with a caption. The first three stand side by
 * side where there is room; 'bar' and 'dots' take a full row, as isLinear decides.
 */
const chartShapeSamples: ChartSample[] = [
  { shape: 'ring', tone: 'accent', label: '能量圆环', hint: '连续进度' },
  { shape: 'gauge', tone: 'blue', label: '开口仪表', hint: '目标达成' },
  { shape: 'segments', tone: 'warm', label: '分段刻度', hint: '阶段进展' },
  { shape: 'bar', tone: 'accent', label: '渐变横条', hint: '紧凑额度' },
  { shape: 'dots', tone: 'blue', label: '点阵计量', hint: '累计数量' },
];

/**
 * The lower group of each panel. These are laid out as rows with the caption first and the chart
 * at size 'sm', without asking isLinear.
 */
const horizontalChartSamples: ChartSample[] = [
  { shape: 'capsule', tone: 'accent', label: '流光胶囊', hint: '连续用量' },
  { shape: 'ticks', tone: 'blue', label: '细刻度轨道', hint: '窄栏额度' },
  { shape: 'steps', tone: 'warm', label: '分仓进度', hint: '阶段容量' },
];

/**
 * The appearance goes to data-appearance on the panel, so light and dark can stand next to each
 * other on one page.
 */
const panels: { appearance: ResolvedAppearance; label: string; title: string }[] = [
  { appearance: 'light', label: '浅色图表', title: '日间' },
  { appearance: 'dark', label: '深色图表', title: '夜间' },
];

/**
 * Covers only the upper list. A new wide shape added to that list must be named here, or it will
 * be laid out like the ring: 'bar' gives true, 'gauge' gives false.
 */
const isLinear = (shape: ProgressChartShape) => shape === 'bar' || shape === 'dots';

/**
 * Takes a whole sample so that callers can spread it, but reads only label and hint. The explicit
 * space keeps the two texts apart.
 */
const Caption = ({ label, hint }: ChartSample) => (
  <>
    <b className="font-medium">{label}</b> <span className="text-xs text-muted">{hint}</span>
  </>
);

/** Shows the same value in every shape of the progress chart, in light and in dark colours. */
export function GradientChartsDemo() {
  // Starts between the presets, so at first no preset button is pressed. Moving the slider to
  // exactly 50 marks the 50% button as pressed too, since that state is derived from the value and
  // not stored.
  const [value, setValue] = useState(76);
  // The figures set data-linear to true or undefined. React would write false as the text "false"
  // for a data attribute, and the data-linear variants match on presence, so a plain false would
  // give the ring the row layout as well. For 'dots' the attribute is present, and the figure
  // takes the full width with its caption and chart in a reversed row; for 'ring' it is absent and
  // the figure stays a column.
  return (
    <DemoSection id="charts" hint="圆环与横向进度，共享同一组演示数值。">
      <div className="flex flex-wrap items-center gap-3" lang="zh-CN">
        <label htmlFor="chart-progress">演示数值</label>
        <Range
          id="chart-progress"
          className="w-48"
          value={value}
          onChange={(event) => setValue(event.target.valueAsNumber)}
        />
        <output htmlFor="chart-progress" className="w-10 tabular-nums">
          {value}%
        </output>
        <fieldset aria-label="数值预设" className="flex flex-wrap gap-1">
          {[0, 1, 50, 100].map((preset) => (
            <Button
              key={preset}
              variant={preset === value ? 'secondary' : 'ghost'}
              size="sm"
              aria-pressed={preset === value}
              onClick={() => setValue(preset)}
            >
              {preset}%
            </Button>
          ))}
        </fieldset>
      </div>
      <div className="grid gap-4 xl:grid-cols-2" lang="zh-CN">
        {panels.map(({ appearance, label, title }) => (
          <section
            key={appearance}
            data-skin-preview="default"
            data-appearance={appearance}
            aria-label={label}
            className="grid content-start gap-6 rounded-lg border border-line bg-panel p-5 text-ink"
          >
            <header>
              <h3 className="text-base font-semibold">{title}</h3>
              <p className="text-xs text-muted">同一组数据 · {value}%</p>
            </header>
            <div className="flex flex-wrap gap-x-4 gap-y-6">
              {chartShapeSamples.map((sample) => (
                <figure
                  key={sample.shape}
                  data-linear={isLinear(sample.shape) || undefined}
                  className="flex min-w-0 flex-1 basis-[7rem] flex-col items-center gap-2 data-linear:basis-full data-linear:flex-row-reverse data-linear:flex-wrap data-linear:items-end data-linear:justify-between data-linear:gap-4"
                >
                  <ProgressChart
                    value={value}
                    label={sample.label}
                    shape={sample.shape}
                    tone={sample.tone}
                  />
                  <figcaption>
                    <Caption {...sample} />
                  </figcaption>
                </figure>
              ))}
            </div>
            <fieldset aria-label="横向用量图表" className="grid gap-3">
              {horizontalChartSamples.map((sample) => (
                <div key={sample.shape} className="flex flex-wrap items-end justify-between gap-4">
                  <span>
                    <Caption {...sample} />
                  </span>
                  <ProgressChart
                    value={value}
                    label={sample.label}
                    shape={sample.shape}
                    tone={sample.tone}
                    size="sm"
                  />
                </div>
              ))}
            </fieldset>
          </section>
        ))}
      </div>
    </DemoSection>
  );
}
