/** How long this process has worked, in milliseconds: unlike a clock, it stands still while others have the processor. */
export function worked(): number {
  const { user, system } = process.cpuUsage();
  return (user + system) / 1000;
}
