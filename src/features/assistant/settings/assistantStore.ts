import { createFreshLoader } from '#base/freshLoader.ts';
import { singleFlight } from '#base/singleFlight.ts';
import { createSessionStore } from '#transport/session/sessionStore.ts';
import { assistantApi } from './api.ts';
import type { LibrarySkill, Memory, Routine, Skill } from './records.ts';

/** The user's routines and skills, the skill library, and the assistant's memory. Each is undefined until it has loaded. */
interface AssistantState {
  routines?: Routine[];
  skills?: Skill[];
  library?: LibrarySkill[];
  memory?: Memory;
  /** Ids of the routines and skills whose forms are being saved. Meanwhile, nothing else may change these items. */
  savingIds: readonly string[];
}

/** Replaces the item with the same id in its place, or adds it at the end. */
function put<Item>(list: Item[] = [], item: Item, isSame: (each: Item) => boolean): Item[] {
  const index = list.findIndex(isSame);
  return index < 0 ? [...list, item] : list.with(index, item);
}

export const useAssistantStore = createSessionStore(
  (): AssistantState => ({
    routines: undefined,
    skills: undefined,
    library: undefined,
    memory: undefined,
    savingIds: [],
  }),
  (set, get) => {
    const loader = createFreshLoader();
    function change(step: Partial<AssistantState>): void {
      loader.repeatRunning();
      set(step);
    }

    /**
     * Returns a function that loads a part once. With `force`, the part is requested again, even while an earlier
     * request is running.
     */
    function loaderOf<Part extends keyof AssistantState>(
      part: Part,
      request: () => Promise<NonNullable<AssistantState[Part]>>,
    ) {
      const load = async () => {
        const answer = await loader.load(request);
        set({ [part]: answer });
        return answer;
      };
      const loadOnce = singleFlight(load);
      return async (force = false): Promise<NonNullable<AssistantState[Part]>> =>
        force ? load() : (get()[part] ?? loadOnce());
    }

    const markInstalled = (libraryId: string | undefined, installed: boolean) =>
      get().library?.map((skill) =>
        skill.library_id === libraryId ? { ...skill, installed } : skill,
      );

    return {
      loadRoutines: loaderOf('routines', assistantApi.listRoutines),
      loadSkills: loaderOf('skills', assistantApi.listSkills),
      loadLibrary: loaderOf('library', assistantApi.listSkillLibrary),
      loadMemory: loaderOf('memory', assistantApi.getAssistantMemory),

      putRoutine: (routine: Routine): void =>
        change({
          routines: put(
            get().routines,
            routine,
            ({ routine_id }) => routine_id === routine.routine_id,
          ),
        }),
      removeRoutine: (routineId: string): void =>
        change({ routines: get().routines?.filter(({ routine_id }) => routine_id !== routineId) }),
      putSkill: (skill: Skill): void =>
        change({
          skills: put(get().skills, skill, ({ skill_id }) => skill_id === skill.skill_id),
          library: markInstalled(skill.library_id, true),
        }),
      removeSkill(skillId: string): void {
        const removed = get().skills?.find(({ skill_id }) => skill_id === skillId);
        change({
          skills: get().skills?.filter((skill) => skill !== removed),
          library: markInstalled(removed?.library_id, false),
        });
      },
      /** Saves the form of a routine or skill. `id` is undefined for a new one. */
      async whileSaving(id: string | undefined, save: () => Promise<void>): Promise<void> {
        if (id) set({ savingIds: [...get().savingIds, id] });
        try {
          await save();
        } finally {
          set({ savingIds: get().savingIds.filter((each) => each !== id) });
        }
      },
      setMemory: (memory: Memory): void => change({ memory }),
    };
  },
);

/** Returns the ids of the threads that receive the results of routines. */
export const routineThreadIds = (routines: Routine[] = []): Set<string> =>
  new Set(routines.flatMap(({ session_id }) => session_id ?? []));
