import { EmptyState } from '#ui/common/EmptyState.tsx';
import { StateExample, StateGroup } from './StateExample.tsx';

export const ProcessingStates = () => (
  <StateGroup title="处理中" hint="等待录音上传时显示当前阶段，生成进度可计算时显示百分比。">
    <StateExample label="整块处理中 · art=processing" where="转写尚未完成、纪要还没出">
      <EmptyState
        art="processing"
        title="正在转写这段录音"
        hint="通常一两分钟就好，可以先去做别的事。"
      />
    </StateExample>
  </StateGroup>
);
