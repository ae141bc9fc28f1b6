/*
 * Puts the button, field, chat input, sign-in and skin demos into one section, in the order in
 * which they appear on the page; it holds no state and passes none between them.
 */
import { ButtonSpecimens } from './ButtonSpecimens.tsx';
import { DemoSection } from './DemoSection.tsx';
import { FieldSpecimens } from './FieldSpecimens.tsx';
import { AppleSignInDemo } from './inputs/AppleSignInDemo.tsx';
import { ChatAttachmentToolbarDemo } from './inputs/ChatAttachmentToolbarDemo.tsx';
import { ChatInputLimitDemo } from './inputs/ChatInputLimitDemo.tsx';
import { SkinGallery } from './SkinGallery.tsx';
import { Specimens } from './Specimens.tsx';

/**
 * The two chat demos share one Specimens block, so its name lists the components of both.
 */
export const ControlsSection = () => (
  <DemoSection id="controls">
    <ButtonSpecimens />
    <FieldSpecimens />
    <Specimens name="ChatInputLimitHint, ExecutionModeMenu, AttachmentPicker" column="22rem">
      <ChatInputLimitDemo />
      <ChatAttachmentToolbarDemo />
    </Specimens>
    <AppleSignInDemo />
    <SkinGallery />
  </DemoSection>
);
