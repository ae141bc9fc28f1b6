import { ButtonSpecimens } from './ButtonSpecimens.tsx';
import { DemoSection } from './DemoSection.tsx';
import { FieldSpecimens } from './FieldSpecimens.tsx';
import { SkinGallery } from './SkinGallery.tsx';

export const ControlsSection = () => (
  <DemoSection id="controls">
    <ButtonSpecimens />
    <FieldSpecimens />
    <SkinGallery />
  </DemoSection>
);
