/*
 * A controlled picker with no state of its own: the current type comes in as a prop, and each
 * choice goes out through the callback. The arrow buttons step to a neighbour in the list of
 * types, while the menu reports a code that is looked up in the same list. The menu groups the
 * types by adjective, and the counter at the end shows the position of the current type.
 */
import { Fragment } from 'react';
import { Button } from '#ui/base/Button.tsx';
import { DropdownMenu } from '#ui/common/DropdownMenu.tsx';
import { ChevronDownIcon, ChevronLeftIcon, ChevronRightIcon } from '#ui/icons/icons.ts';
import {
  personaAdjectives,
  personaName,
  type PersonaType,
  personaTypeBeside,
  personaTypes,
} from './personaTypes.ts';

interface DemoRolePickerProps {
  /**
   * Must be an entry of `personaTypes` itself, not a copy with the same code. The counter uses
   * `indexOf`, which compares by identity: the first entry shows 1, but a copy is not found and
   * shows 0.
   */
  value: PersonaType;
  /**
   * Called with an entry to show next. Stepping past either end wraps around, so the arrow buttons
   * need no disabled state. The menu's lookup by code finds an entry because its radio items are
   * made from `personaTypes`.
   */
  onChange: (type: PersonaType) => void;
}

/** Lets the visitor choose the persona that the demo shows. */
export function DemoRolePicker({ value, onChange }: DemoRolePickerProps) {
  // Used twice in the trigger: as visible text and inside its `aria-label`, which replaces the
  // button's content for screen readers.
  const name = personaName(value);
  return (
    <fieldset
      aria-label="演示角色"
      data-tone={value.adjective.tone}
      className="flex min-w-0 flex-wrap items-center gap-1"
    >
      <span className="text-xs text-muted" aria-hidden>
        演示角色
      </span>
      <Button
        variant="ghost"
        size="icon-sm"
        aria-label="上一个角色"
        onClick={() => onChange(personaTypeBeside(value, -1))}
      >
        <ChevronLeftIcon size={16} />
      </Button>
      <DropdownMenu.Root>
        <DropdownMenu.Trigger>
          <Button variant="secondary" size="sm" aria-label={`选择演示角色，当前 ${name}`}>
            <i className="vl-tone-dot" />
            {name}
            <span className="text-xs text-muted">{value.code}</span>
            <ChevronDownIcon size={14} />
          </Button>
        </DropdownMenu.Trigger>
        <DropdownMenu.Content align="start" className="max-h-96 w-64 overflow-y-auto">
          <DropdownMenu.RadioGroup
            value={value.code}
            onValueChange={(code) => onChange(personaTypes.find((type) => type.code === code)!)}
          >
            {personaAdjectives.map((adjective, index) => (
              <Fragment key={adjective.code}>
                {index > 0 && <DropdownMenu.Separator />}
                <DropdownMenu.Label>{adjective.name}</DropdownMenu.Label>
                {personaTypes
                  .filter((type) => type.adjective === adjective)
                  .map(({ code, noun }) => (
                    <DropdownMenu.RadioItem
                      key={code}
                      value={code}
                      mark="check"
                      aria-current={code === value.code || undefined}
                    >
                      {noun.name}
                      <span className="text-xs text-muted">{code}</span>
                    </DropdownMenu.RadioItem>
                  ))}
              </Fragment>
            ))}
          </DropdownMenu.RadioGroup>
        </DropdownMenu.Content>
      </DropdownMenu.Root>
      <Button
        variant="ghost"
        size="icon-sm"
        aria-label="下一个角色"
        onClick={() => onChange(personaTypeBeside(value, 1))}
      >
        <ChevronRightIcon size={16} />
      </Button>
      <span className="text-xs text-muted tabular-nums" aria-hidden>
        {personaTypes.indexOf(value) + 1} / {personaTypes.length}
      </span>
    </fieldset>
  );
}
