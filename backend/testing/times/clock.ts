const RealDate = Date;
let ahead = 0;

/** From now on it is this moment for whoever asks for the time; null gives the real time back. */
export function setTime(moment: string | null): void {
  ahead = moment ? RealDate.parse(moment) - RealDate.now() : 0;
  globalThis.Date = moment ? MovedDate : RealDate;
}

export const passTime = (minutes: number): void => void (ahead += minutes * 60_000);

const now = () => RealDate.now() + ahead;
const MovedDate = new Proxy(RealDate, {
  construct: (target, args, self) =>
    args.length
      ? Reflect.construct(target, args, self === MovedDate ? target : self)
      : new target(now()),
  get: (target, name) => (name === 'now' ? now : Reflect.get(target, name, target)),
}) as DateConstructor;
