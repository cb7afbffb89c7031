import type { Random } from '../../sample/random.ts';

/** Chooses what it has chosen least often in the same situation. So it gets everywhere in the end. */
export class Curiosity {
  readonly #random: Random;
  readonly #chosen = new Map<string, Map<string, number>>();

  constructor(random: Random) {
    this.#random = random;
  }

  readonly choose = (situation: string, options: readonly string[]): string => {
    const ways = this.#chosen.get(situation) ?? new Map<string, number>();
    this.#chosen.set(situation, ways);
    for (const option of options) if (!ways.has(option)) ways.set(option, 0);
    const least = Math.min(...options.map((option) => ways.get(option)!));
    const chosen = this.#random.pick(options.filter((option) => ways.get(option) === least));
    ways.set(chosen, least + 1);
    return chosen;
  };
}
