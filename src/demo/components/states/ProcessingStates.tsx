/*
 * Shows a summary in progress with three kinds of progress data, and the block that stands in
 * while a transcript is still being made. The values are constants, so the displayed progress does
 * not move.
 */
import { GeneratingStatus } from '#features/moments/processing/GeneratingStatus.tsx';
import { EmptyState } from '#ui/common/EmptyState.tsx';
import { StateExample, StateGroup } from './StateExample.tsx';

/**
 * Covers a countable stage at 64 percent, a wait for the upload that has no meaningful percentage,
 * and no progress data at all.
 */
const progresses = [
  { stage: '正在整理纪要要点', percent: 64, determinate: true },
  {
    stage: '等待完整录音上传',
    percent: 0,
    determinate: false,
    waiting_for_recording_upload: true,
  },
  undefined,
];

/**
 * The index can serve as key because the list is constant and never reordered, and its last entry
 * has no field to use.
 */
export const ProcessingStates = () => (
  <StateGroup title="处理中" hint="等待录音上传时显示当前阶段，生成进度可计算时显示百分比。">
    <StateExample label="生成纪要 · GeneratingStatus" where="记录详情，run 非终态">
      <div className="grid w-full gap-3">
        {progresses.map((progress, index) => (
          <GeneratingStatus key={index} momentId={0} activity="processing" progress={progress} />
        ))}
      </div>
    </StateExample>
    <StateExample label="整块处理中 · art=processing" where="转写尚未完成、纪要还没出">
      <EmptyState
        art="processing"
        title="正在转写这段录音"
        hint="通常一两分钟就好，可以先去做别的事。"
      />
    </StateExample>
  </StateGroup>
);
