import { addDays, type Day, dayOf, startOfDay } from '#core/time/day.ts';
import { HOUR } from '#core/time/durations.ts';

const OPENS = 9 * HOUR;
const OPEN_FOR = 9.5 * HOUR;

/** The days on which the sample shop is open: all except Fridays, but always today. */
export class OpeningHours {
  /** The opening time of each day. The last one is today, which may be a Friday. */
  readonly #openings: readonly number[];

  constructor(now: number, daysBack: number) {
    const today = dayOf(now);
    const isOpen = (day: Day) => new Date(day).getUTCDay() !== 5 || day === today;
    const days = Array.from({ length: daysBack + 60 }, (_, index) => addDays(today, index - daysBack));
    this.#openings = days.filter(isOpen).map((day) => startOfDay(day) + OPENS);
  }

  /** The opening times up to a moment. */
  until(moment: number): readonly number[] {
    return this.#openings.filter((opening) => opening - OPENS <= moment);
  }

  /** The moment after so many hours of work, without nights and Fridays. */
  after(start: number, hours: number): number {
    let left = Math.round(hours * HOUR);
    for (const opening of this.#openings.slice(this.#indexAt(start))) {
      const from = Math.max(start, opening);
      const room = Math.max(0, opening + OPEN_FOR - from);
      if (left <= room) return from + left;
      left -= room;
    }
    return Number.MAX_SAFE_INTEGER;
  }

  closingOf(opening: number): number {
    return opening + OPEN_FOR;
  }

  /** The opening time of the day on which something happened. */
  openingBefore(moment: number): number {
    return this.#openings[this.#indexAt(moment)]!;
  }

  #indexAt(moment: number): number {
    const index = this.#openings.findLastIndex((opening) => opening - OPENS <= moment);
    return Math.max(0, index);
  }
}
