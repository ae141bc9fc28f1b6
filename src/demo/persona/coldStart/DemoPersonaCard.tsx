/*
 * Shows a cold start persona in the profile page's card, with an action that opens a questionnaire
 * in a sheet. The persona is converted once per render, and the result serves both the card and
 * the questionnaire. Answers live only in the state of the retake button, so the card stays the
 * same whatever the visitor enters.
 */
import { useState } from 'react';
import type { Personality } from '#features/profile/persona/persona.ts';
import type { PersonalityAssessment } from '#features/profile/persona/personalityAssessment.ts';
import { PersonaCard } from '#features/profilePage/persona/PersonaCard.tsx';
import { RetakeQuestionList } from '#features/profilePage/persona/RetakeQuestionList.tsx';
import { Button } from '#ui/base/Button.tsx';
import { RotateCcwIcon } from '#ui/icons/icons.ts';
import { FloatingSheet } from '#ui/sheet/FloatingSheet.tsx';
import { PersonaMascot } from '../PersonaMascot.tsx';
import { type ColdStartPersona, personalityOf } from './persona.ts';
import { answerScale, scaleQuestions } from './questions.ts';

/**
 * Wraps the personality in the shape that `RetakeQuestionList` expects. Everything except the
 * personality is fixed, and the questions are copied into a new array, so the shared list is not
 * handed out.
 */
const sampleAssessment = (personality: Personality): PersonalityAssessment => ({
  personality,
  revision: '2',
  updated_at: '2026-11-05T00:00:00Z',
  questionnaire_version: 'demo',
  scale: answerScale,
  questions: [...scaleQuestions],
});

/**
 * One middle answer for each question. The array is shared by all openings of the sheet, which
 * works because changes go through `with`, which returns a new array.
 */
const middle = scaleQuestions.map(() => answerScale.default_value);

/** Lets a user who has a persona answer the questions again. The new answers are not saved. */
function PersonaRetakeButton({ personality }: { personality: Personality }) {
  const [isOpen, setOpen] = useState(false);
  const [values, setValues] = useState(middle);
  // Switched by the preview button. It disables the questions and the save button, but not the
  // preview button itself, so the visitor can switch back.
  const [isDisabled, setDisabled] = useState(false);
  // Cancelling, saving and dismissing the sheet all end here. The values stay in state until the
  // next opening resets them.
  const close = () => setOpen(false);
  // Resets the state before showing the sheet. Without this, a second opening would still show the
  // earlier answers and possibly the disabled preview.
  function open(): void {
    setValues(middle);
    setDisabled(false);
    setOpen(true);
  }
  return (
    <>
      <Button variant="ghost" size="sm" onClick={open}>
        <RotateCcwIcon size={14} />
        重新测评
      </Button>
      <FloatingSheet open={isOpen} onClose={close} title="重新生成画像卡" width={680}>
        <div lang="zh-CN" className="grid grid-cols-1 gap-6">
          <p className="text-muted">重新回答 5 道题，保留目标和待办。本演示不保存结果。</p>
          <RetakeQuestionList
            assessment={sampleAssessment(personality)}
            values={values}
            disabled={isDisabled}
            onChange={(at, value) => setValues(values.with(at, value))}
          />
          <div className="flex flex-wrap justify-end gap-2">
            <Button
              variant="ghost"
              className="sm:mr-auto"
              aria-pressed={isDisabled}
              onClick={() => setDisabled(!isDisabled)}
            >
              预览禁用状态
            </Button>
            <Button variant="secondary" onClick={close}>
              取消
            </Button>
            <Button disabled={isDisabled} onClick={close}>
              保存新画像
            </Button>
          </div>
        </div>
      </FloatingSheet>
    </>
  );
}

/**
 * The name comes from the caller and is used instead of the nickname stored in the persona's
 * profile.
 */
export function DemoPersonaCard({ persona, name }: { persona: ColdStartPersona; name: string }) {
  const personality = personalityOf(persona);
  return (
    <PersonaCard
      personality={personality}
      nickname={name}
      tone={persona.type.adjective.tone}
      image={<PersonaMascot type={persona.type} named />}
      action={<PersonaRetakeButton personality={personality} />}
    />
  );
}
