/*
 * This table checks how labels in several languages are sorted into phone, built-in and other
 * microphones.
 */
import { expect, test } from 'vitest';
import { isBuiltInMicrophone, isPhoneContinuityMicrophone } from './devices.ts';

// "MacBook Pro Microphone (iPhone)" fits both patterns, and the phone wins. "Rebuilt Info Cam"
// contains "built In", but not as whole words.
test.each([
  ['iPhone Microphone', 'phone'],
  ['MacBook Pro Microphone (iPhone)', 'phone'],
  ['MacBook Pro Microphone', 'built in'],
  ['Built-in Audio', 'built in'],
  ['BuiltIn Mic', 'built in'],
  ['Micrófono integrado', 'built in'],
  ['内蔵マイク', 'built in'],
  ['Rebuilt Info Cam', 'other'],
  ['USB Microphone', 'other'],
])('recognizes the kind of "%s": %s', (label, kind) => {
  const device = { deviceId: 'x', label };
  expect([isPhoneContinuityMicrophone(device), isBuiltInMicrophone(device)]).toEqual([
    kind === 'phone',
    kind === 'built in',
  ]);
});
