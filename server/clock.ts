/** Sets the time zone to China's, since many records store their times as text without a zone. `app.ts` imports this
 *  file first, because other modules read times while they load. */
process.env.TZ = 'Asia/Shanghai'
