import { DemoSection } from '../DemoSection.tsx';
import { EmptyStates } from './EmptyStates.tsx';
import { LoadFailures } from './LoadFailures.tsx';
import { LoadingStates } from './LoadingStates.tsx';
import { PermissionStates } from './PermissionStates.tsx';
import { ProcessingStates } from './ProcessingStates.tsx';
import { StateIcons } from './StateIcons.tsx';
import { ToastStates } from './ToastStates.tsx';
import { WholePageStates } from './WholePageStates.tsx';

/** Shows the loading, empty and error states of the application, and where they appear. */
export const StateOverview = () => (
  <DemoSection
    id="states"
    hint="加载、空、失败、处理中、权限、整页状态与轻提示；所有状态图标都来自 StateArt。"
  >
    <StateIcons />
    <LoadingStates />
    <EmptyStates />
    <LoadFailures />
    <ProcessingStates />
    <PermissionStates />
    <WholePageStates />
    <ToastStates />
  </DemoSection>
);
