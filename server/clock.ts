/** Times are stored as text without a zone: they are China's, whatever zone this machine is in. The first import of the
 *  back end, since modules work with times while they load. */
process.env.TZ = 'Asia/Shanghai'
