import { randomUUID } from 'node:crypto';
import { timestampNow } from '@bufbuild/protobuf/wkt';
import { create } from '#schema/runtime.ts';
import {
  CreateSkillRequestSchema,
  ListSkillLibraryResponseSchema,
  ListSkillsResponseSchema,
  SkillSchema,
  UpdateSkillRequestSchema,
  type Skill,
} from '#schema/vorlane/assistant/v1/skill_pb.ts';
import type { Asked, Family } from '../ground/calls.ts';
import { read, reply, required } from '../ground/messages.ts';
import { AlreadyExists, Refusal } from '../ground/refusal.ts';
import { Shelf } from '../ground/shelf.ts';

const library = [
  {
    libraryId: 'follow-up',
    name: 'follow-up',
    title: 'Follow-up message',
    description: 'A short message to everyone who took part.',
    instructions: 'Write what was decided, who does what and by when. Keep it under ten lines.',
    category: 'Meetings',
  },
  {
    libraryId: 'agenda',
    name: 'agenda',
    title: 'Next agenda',
    description: 'An agenda out of what is still open.',
    instructions: 'Collect the open questions, the most urgent first, and give each a time.',
    category: 'Meetings',
  },
  {
    libraryId: 'quotes',
    name: 'quotes',
    title: 'Quotes for a report',
    description: 'What people said, word for word.',
    instructions: 'List the strongest sentences with their speaker and where they were said.',
    category: 'Research',
  },
];

/** Instructions that the user calls by name. */
export const skills: Family = ({ state }) => {
  const shelf = new Shelf(state, 'assistant_skill', SkillSchema);

  function expectFreeName(uid: number, name: string, id = '') {
    const isTaken = shelf.of(uid).some((skill) => skill.name === name && skill.skillId !== id);
    if (isTaken) throw new AlreadyExists('SKILL_NAME_TAKEN', `There is a skill /${name} already`);
  }

  function put(
    uid: number,
    about: Pick<Skill, 'name' | 'title' | 'description' | 'instructions'>,
    kept: Partial<Skill> = {},
  ) {
    const { name, title, description, instructions } = about;
    const { skillId = randomUUID(), libraryId } = kept;
    expectFreeName(uid, name, skillId);
    const texts = { name, title, description, instructions };
    const skill = create(SkillSchema, { ...texts, skillId, libraryId, updatedAt: timestampNow() });
    return reply(SkillSchema, shelf.put(uid, skillId, skill));
  }

  const list = ({ uid }: Asked) => reply(ListSkillsResponseSchema, { skills: shelf.of(uid) });

  const add = (asked: Asked) =>
    put(asked.uid, required(read(CreateSkillRequestSchema, asked).skill, 'skill'));

  function change(asked: Asked) {
    const { skill } = read(UpdateSkillRequestSchema, asked);
    return put(asked.uid, required(skill, 'skill'), shelf.get(asked.uid, asked.params.id!));
  }

  function remove({ uid, params }: Asked) {
    shelf.delete(uid, params.id!);
    return { body: {} };
  }

  function listLibrary({ uid }: Asked) {
    const installed = new Set(shelf.of(uid).map(({ libraryId }) => libraryId));
    return reply(ListSkillLibraryResponseSchema, {
      skills: library.map((skill) => ({ ...skill, installed: installed.has(skill.libraryId) })),
    });
  }

  function install({ uid, params }: Asked) {
    const wanted = library.find(({ libraryId }) => libraryId === params.id);
    if (!wanted) throw new Refusal(404, 'SKILL_NOT_FOUND', 'The library has no such skill');
    const known = shelf.of(uid).find(({ libraryId }) => libraryId === wanted.libraryId);
    return known ? reply(SkillSchema, known) : put(uid, wanted, wanted);
  }

  return {
    calls: [
      ['GET', '/assistant/skills', 'user', list],
      ['POST', '/assistant/skills', 'user', add],
      ['PUT', '/assistant/skills/{id}', 'user', change],
      ['DELETE', '/assistant/skills/{id}', 'user', remove],
      ['GET', '/assistant/skill-library', 'user', listLibrary],
      ['POST', '/assistant/skill-library/{id}:install', 'user', install],
    ],
  };
};
